#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <functional>

class Image;
struct UiPlace;

// Card for the running or next online tournament, with its prizes, its time and a button to join.
class TournamentCard final : public Component {
public:
    static TournamentCard& Create(RectTransform& parent, const UiPlace& place); // hidden until Show

    std::function<void()> Opened;

    void Show(bool on); // the card pops up when it appears
    void Update() override;

private:
    void AddPicture(RectTransform& card);
    static void AddTexts(RectTransform& card);
    void AddWayIn(RectTransform& card);

    Ref<Image> glow;
    float grown = 0, clock = 0; // 0..1 while the card pops up; seconds
};
