#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <functional>

class Image;
struct UiPlace;

// Card for the running or next online tournament, with its prizes, its time and a button to join.
class TournamentCard final : public Component {
public:
    // Creates the card, hidden until Show is called.
    static TournamentCard& Create(RectTransform& parent, const UiPlace& place);

    std::function<void()> Opened;

    void Show(bool on); // shows or hides the card; it pops up when it appears
    void Update() override;

private:
    void AddPicture(RectTransform& card);
    static void AddTexts(RectTransform& card);
    void AddWayIn(RectTransform& card);

    Ref<Image> glow;
    float grown = 0, clock = 0; // progress of the card's pop-up animation, 0..1; seconds for its glow
};
