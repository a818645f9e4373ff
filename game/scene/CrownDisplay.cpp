#include "game/scene/CrownDisplay.h"

#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"

CrownDisplay& CrownDisplay::Spawn(NorbleBody& wearer) {
    CrownDisplay& crown = SceneObject::Create("Crown", &wearer.Object()).Add<CrownDisplay>();
    crown.target = wearer;
    return crown;
}
