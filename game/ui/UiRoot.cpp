#include "game/ui/UiRoot.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

Canvas& UiRoot::CreateCanvas(std::string name, SceneObject* parent, int order) {
    return Canvas::Create(std::move(name), parent, order);
}

bool UiRoot::IsPointerOverUi(Vec2 pixel) { return Pointers::IsOverUi(pixel); }
