#pragma once

#include "engine/base/Ref.h"

#include <memory>

// For functions that listen but belong to no object. It may end after the event itself is gone.
//     Backend::Auth().Changed.Add(subscription.Renew(), &OnAccountChanged);
class Subscription {
public:
    // What listened with it until now hears nothing more.
    Ref<const Referable> Renew() {
        owner = std::make_unique<Owner>();
        return Ref<const Referable>(*owner);
    }
    void End() { owner.reset(); }

private:
    struct Owner final : Referable {};
    std::unique_ptr<Owner> owner;
};
