#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <functional>

class Image;
struct UiPlace;

// The next tournament against others, or the one that runs: what it pays, when it is, and the way in.
class TournamentCard final : public Component {
public:
    static TournamentCard& Create(RectTransform& parent, const UiPlace& place); // hidden

    std::function<void()> Opened;

    void Show(bool on); // it pops up
    void Update() override;

private:
    void AddPicture(RectTransform& card);
    static void AddTexts(RectTransform& card);
    void AddWayIn(RectTransform& card);

    Ref<Image> glow;
    float grown = 0, clock = 0; // share of its size; seconds
};
