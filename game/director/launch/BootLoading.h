#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"
#include "game/ui/text/Loc.h"

#include <string>
#include <string_view>
#include <vector>

class BootMascot;
class CanvasGroup;
class LocalizedText;
class UiProgressBar;

// The launch screen's loading bar with a small mascot riding on it, the current loading step, and tips to read.
class BootLoading {
public:
    void Build(RectTransform& content);
    void SetProgress(float value); // 0 to 1; it never goes back
    void SetStatus(std::string_view key, std::vector<LocArg> args);
    bool IsFull() const; // true once the bar is also drawn full
    void Update(const BootMoment& moment);
    void PlaceRider(); // call it after the bar has moved

private:
    void ShowBarText();
    std::string BarText(float shown) const;
    std::string TipText() const;
    void TurnTips(float dt);

    Ref<RectTransform> root;
    Ref<CanvasGroup> group, tipGroup;
    Ref<UiProgressBar> bar;
    Ref<BootMascot> rider;
    Ref<LocalizedText> tip;
    std::string statusKey;
    std::vector<LocArg> statusArgs;
    float progress = 0;
    int tipNumber = 0;
    float tipTime = 0; // seconds since the current tip appeared
};
