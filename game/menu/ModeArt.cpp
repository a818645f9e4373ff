/*
 * Supplies the pictures of game modes and keeps loaded thumbnails in a map shared by the functions
 * here. Prepare gets the file ready in the background and then calls Thumbnail, which creates the
 * texture and stores it; CropFor asks Thumbnail for the picture's size, so it may load the file
 * itself.
 */
#include "game/menu/ModeArt.h"

#include "engine/base/Statics.h"
#include "engine/render/IdlePictures.h"
#include "engine/render/ImageFile.h"
#include "game/look/ProceduralTextures.h"
#include "game/menu/ShopArt.h"
#include "game/player/ModeCatalog.h"

#include <map>

namespace {
std::map<std::string, std::unique_ptr<Texture>> thumbnails; // by file name; null if there is no such file
const Statics::Entry reset{&ModeArt::ResetStatics};
} // namespace

Texture* ModeArt::Thumbnail(const ModeDef& mode) {
    if (mode.Thumbnail.empty()) return nullptr;
    const auto [entry, isNew] = thumbnails.try_emplace(mode.Thumbnail);
    // A failed load leaves null in the map, so a missing file is not looked for again until
    // ResetStatics.
    if (isNew) {
        entry->second = ImageFile::Load(mode.Thumbnail, {.Mips = true});
        if (entry->second) IdlePictures::Add(*entry->second);
    }
    return entry->second.get();
}

Task<> ModeArt::Prepare(const ModeDef& mode) {
    if (mode.Thumbnail.empty() || thumbnails.contains(mode.Thumbnail)) co_return;
    co_await ImageFile::Prepare(mode.Thumbnail);
    Thumbnail(mode);
}

Sprite* ModeArt::Illustration(const ModeDef& mode) {
    constexpr std::string_view PaintedCrown = "@crown";
    if (mode.Art.empty()) return nullptr;
    return mode.Art == PaintedCrown ? &ProceduralTextures::Crown() : ShopArt::Get(mode.Art);
}

Rect ModeArt::CropFor(const ModeDef& mode, float aspect) {
    Rect part = mode.ThumbnailCrop;
    const Texture* picture = Thumbnail(mode);
    if (!picture || picture->Height() == 0 || part.Height <= 0) return part;
    const float own =
        part.Width * static_cast<float>(picture->Width()) / (part.Height * static_cast<float>(picture->Height()));
    const Vec2 middle = part.Center();
    // Cuts the longer side around the same middle. A full 1600x900 picture has own = 1.78; for a
    // square window the width becomes 0.5625 and X 0.219.
    if (aspect < own)
        part.Width *= aspect / own;
    else
        part.Height *= own / aspect;
    part.X = middle.x - part.Width / 2;
    part.Y = middle.y - part.Height / 2;
    return part;
}

void ModeArt::ResetStatics() { thumbnails.clear(); }
