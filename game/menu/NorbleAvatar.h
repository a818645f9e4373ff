#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>

class BootMascot;
class Image;
struct UiPlace;

// Which creature one sees.
struct NorbleFigure {
    std::string Class = "jelly", Color = "blue";
    bool Variant = false;
    int Level = 1;
};

// A creature in a round frame, on a disc in its colour.
class NorbleAvatar final : public Component {
public:
    // As wide as its place. One that is not clipped lets its hat out of the frame.
    static NorbleAvatar& Create(std::string name, RectTransform& parent, const NorbleFigure& figure,
                                const UiPlace& place, bool clip = true);

    void SetLook(const NorbleFigure& figure);
    void SetOutfit(const CosmeticLook& look);
    Task<> Dress(CosmeticLook look); // the same as soon as its pictures are there: no frame waits for them
    void SetPlayerLook();            // this player's own creature, dressed
    BootMascot& Mascot() const { return *mascot; }

private:
    Ref<BootMascot> mascot;
    Ref<Image> disc;
};
