/*
 * Looks up the shop's pictures through one shared SpriteCache, which the static reset entry can
 * empty through ResetStatics.
 */
#include "game/menu/ShopArt.h"

#include "engine/base/Statics.h"
#include "game/ui/art/SpriteCache.h"

namespace {
SpriteCache pictures{"[Quorbel] Mağaza görseli yok: Resources/", {0.5f, 0.5f}, SpriteCache::Use::Menu};
const Statics::Entry reset{&ShopArt::ResetStatics};
} // namespace

Sprite* ShopArt::Get(std::string_view path) { return pictures.Load(path); }
// Adds the folder: "Gift" becomes "Quorbel/Shop/Gift". Prepare adds nothing, so it needs the full
// path.
Sprite* ShopArt::Named(std::string_view name) { return Get("Quorbel/Shop/" + std::string(name)); }
Task<> ShopArt::Prepare(std::string path) { return pictures.Prepare(std::move(path)); }
void ShopArt::ResetStatics() { pictures.Clear(); }
