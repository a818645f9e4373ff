/*
 * Creates the interface's canvases with one common scaling, and keeps the host and the popup and
 * toast layers, which are made on first use. Call Init before the first canvas, or Host makes an
 * object of its own.
 */
#include "game/ui/UiRoot.h"

#include "engine/base/Statics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/ui/Ui.h"
#include "game/ui/UiSafeArea.h"

namespace {
Ref<SceneObject> host;
Ref<Canvas> popups, toasts;
const Statics::Entry reset{&UiRoot::ResetStatics};

Canvas& Layer(Ref<Canvas>& kept, const char* name, int order) {
    // Fills the caller's reference, so later calls return the same canvas.
    if (!kept) kept = UiRoot::CreateCanvas(name, nullptr, order);
    return *kept;
}
} // namespace

void UiRoot::Init(SceneObject& parent) { host = parent; }

SceneObject& UiRoot::Host() {
    if (!host) host = SceneObject::Create("UI");
    return *host;
}

Canvas& UiRoot::CreateCanvas(std::string name, SceneObject* parent, int order) {
    Canvas& canvas = Canvas::Create(std::move(name), parent ? parent : &Host(), order);
    canvas.SetScaling(ReferenceSize, MatchWeight);
    return canvas;
}

RectTransform& UiRoot::SafeArea(RectTransform& canvas) {
    RectTransform& area = RectTransform::Create("SafeArea", canvas);
    Ui::Stretch(area);
    area.Object().Add<UiSafeArea>();
    return area;
}

RectTransform& UiRoot::PopupLayer() { return Layer(popups, "PopupCanvas", PopupOrder).Rect(); }

RectTransform& UiRoot::ToastLayer() {
    Canvas& canvas = Layer(toasts, "ToastCanvas", ToastOrder);
    canvas.SetCatchesPointers(false);
    return canvas.Rect();
}

bool UiRoot::IsPointerOverUi(Vec2 pixel) { return Pointers::IsOverUi(pixel); }

// Only forgets the objects without destroying them; the next use creates new ones.
void UiRoot::ResetStatics() { host = nullptr, popups = toasts = nullptr; }
