#include "engine/base/Ref.h"

Referable::Tag* Referable::Hold() const {
    if (forgotten) return nullptr;
    if (!tag) tag = new Tag; // the object itself is the first holder of its tag
    tag->Holders.fetch_add(1, std::memory_order_relaxed);
    return tag;
}

void Referable::Release(Tag* tag) {
    if (tag && tag->Holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete tag;
}

void Referable::Forget() {
    forgotten = true;
    if (!tag) return;
    tag->Alive.store(false, std::memory_order_relaxed);
    Release(std::exchange(tag, nullptr));
}
