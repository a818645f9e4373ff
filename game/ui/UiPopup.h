#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

#include <string>
#include <string_view>

// A dialog over everything else. While one is open, a match on this device stands still. A tap closes it.
class UiPopup final : public Component, public ClickHandler {
public:
    static UiPopup& Open(std::string name, std::string_view titleKey);
    void Close();

    void PointerClicked(const PointerEvent&) override { Close(); }
    void Destroyed() override;
};

namespace UiPopups {
bool AnyOpen();
bool CloseTop(); // false when there was none
void ResetStatics();
} // namespace UiPopups
