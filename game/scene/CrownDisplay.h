#pragma once

#include "engine/scene/Component.h"

class NorbleBody;

// A crown over a creature. Whoever asked for it destroys its object.
class CrownDisplay : public Component {
public:
    static CrownDisplay& Spawn(NorbleBody& target);

    NorbleBody* Target() const { return target.Get(); }

private:
    Ref<NorbleBody> target;
};
