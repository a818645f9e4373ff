#include "game/ui/UiPopup.h"

#include "engine/base/Statics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/ui/Loc.h"
#include "game/ui/PlainText.h"
#include "game/ui/UiRoot.h"

#include <vector>

namespace {
constexpr Color Backdrop(0.04f, 0.05f, 0.2f, 0.6f);

std::vector<UiPopup*> open; // the topmost last
const Statics::Entry reset{&UiPopups::ResetStatics};
} // namespace

UiPopup& UiPopup::Open(std::string name, std::string_view titleKey) {
    RectTransform& rect = UiRoot::CreateCanvas(std::move(name), nullptr, UiRoot::PopupOrder).Rect();
    Image& backdrop = rect.Object().Add<Image>();
    backdrop.SetTint(Backdrop);
    backdrop.SetCatchesPointers(true);
    PlainText::Add(rect, "Title", 110).SetText(Loc::Get(titleKey));
    UiPopup& popup = rect.Object().Add<UiPopup>();
    open.push_back(&popup);
    return popup;
}

void UiPopup::Close() { Object().Destroy(); }
void UiPopup::Destroyed() { std::erase(open, this); }

bool UiPopups::AnyOpen() { return !open.empty(); }

bool UiPopups::CloseTop() {
    if (open.empty()) return false;
    open.back()->Close();
    return true;
}

void UiPopups::ResetStatics() { open.clear(); }
