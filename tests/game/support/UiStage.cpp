/*
 * Prepares resources, screen size and language for a test, and gives it one shared canvas and the
 * screen points to tap.
 */
#include "tests/game/support/UiStage.h"

#include "engine/app/Display.h"
#include "engine/scene/Scene.h"
#include "engine/store/Resources.h"
#include "engine/ui/Canvas.h"
#include "game/ui/UiRoot.h"
#include "game/ui/text/Loc.h"
#include "tests/support/BuiltResources.h"

UiStage::UiStage(Int2 pixels, std::string_view language) {
    Resources::SetFolder(BuiltResources);
    Display::SetSize(pixels.x, pixels.y);
    Loc::SetLanguage(language, false);
}

RectTransform& UiStage::Page() {
    // The name is the only link to the canvas, so repeated calls return the same one.
    if (SceneObject* known = UiRoot::Host().Find("Page")) return *known->Get<RectTransform>();
    return UiRoot::CreateCanvas("Page", nullptr, UiRoot::MenuOrder).Rect();
}

Vec2 UiStage::MiddleOf(const SceneObject& object) { return object.Get<RectTransform>()->ScreenRect().Center(); }
