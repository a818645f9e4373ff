#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

class BootMascot;
class Image;
struct UiPlace;

// The data that determines a creature's look.
struct NorbleFigure {
    std::string Class = "jelly", Color = "blue";
    bool Variant = false;
    int Level = 1;
};

// A creature in a round frame, on a disc in its colour.
class NorbleAvatar final : public Component {
public:
    // Creates an avatar as wide as `place` is high. Without clipping, a hat may stick out of the frame.
    static NorbleAvatar& Create(std::string name, RectTransform& parent, const NorbleFigure& figure,
                                const UiPlace& place, bool clip = true);

    void SetLook(const NorbleFigure& figure);
    void SetOutfit(const CosmeticLook& look);
    Task<> Dress(CosmeticLook look); // like SetOutfit, but loads the pictures in the background first
    void SetPlayerLook();            // shows the player's own creature with its outfit
    BootMascot& Mascot() const { return *mascot; }

private:
    Ref<BootMascot> mascot;
    Ref<Image> disc;
};
