/*
 * Turns a pill style into a colour name and loads the matching capsule and bubble pictures. The
 * picture functions build a file name from the colour and share one loader, which keeps each
 * loaded sprite in a map. Pointers handed out stay valid until ResetStatics empties that map.
 */
#include "game/ui/art/UiJellyArt.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/ImageFile.h"
#include "game/ui/art/KitPieces.h"
#include "game/ui/art/UiArt.h"

#include <fmt/format.h>
#include <map>

namespace {
std::map<std::string, std::unique_ptr<Sprite>> sprites;
const Statics::Entry reset{&UiJellyArt::ResetStatics};

Sprite* Load(const std::string& name, SpriteBorder border) {
    if (const auto known = sprites.find(name); known != sprites.end()) return known->second.get();
    const std::string path = "Quorbel/Ui4/" + name;
    std::unique_ptr<Texture> texture = ImageFile::Load(path, {.Mips = true});
    // A failed load is not stored, so the next request for the same name tries the file again and
    // repeats the warning.
    if (!texture) {
        Log::Warning("[Quorbel] UI4 art yok: Resources/" + path);
        return nullptr;
    }
    return (sprites[name] = std::make_unique<Sprite>(name, std::move(texture), 100.0f, border)).get();
}
} // namespace

std::string_view UiJellyArt::ColorOf(const UiArt::PillStyle& style) {
    const Color& wanted = style.Bottom;
    // Checked before IsLight, so a dark and translucent bottom colour is glass whatever the rest
    // of the style says.
    if (wanted.A < 0.95f && UiArt::Brightness(wanted) < 0.4f) return "Glass";
    if (style.IsLight()) return "White";
    // The last two names in the list are left out of the search for the nearest colour.
    return KitPieces::Nearest(JellyPieces::Colors().first(JellyPieces::Colors().size() - 2), wanted);
}

Sprite* UiJellyArt::Body(std::string_view color) {
    return Load(fmt::format("Btn_{}_Body", color), JellyPieces::Border);
}
Sprite* UiJellyArt::Lip(std::string_view color) { return Load(fmt::format("Btn_{}_Lip", color), JellyPieces::Border); }
Sprite* UiJellyArt::Bubble(std::string_view color) { return Load(fmt::format("Bubble_{}", color), {}); }
void UiJellyArt::ResetStatics() { sprites.clear(); }
