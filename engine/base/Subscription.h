#pragma once

#include "engine/base/Ref.h"

#include <memory>

// Owns the event subscriptions of free functions, which belong to no object. It may outlive the event.
//     Backend::Auth().Changed.Add(subscription.Renew(), &OnAccountChanged);
class Subscription {
public:
    // Ends the subscriptions made so far, and returns an owner for new ones.
    Ref<const Referable> Renew() {
        owner = std::make_unique<Owner>();
        return Ref<const Referable>(*owner);
    }
    void End() { owner.reset(); }

private:
    struct Owner final : Referable {};
    std::unique_ptr<Owner> owner;
};
