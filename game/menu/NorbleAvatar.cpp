#include "game/menu/NorbleAvatar.h"

#include "engine/base/Clock.h"
#include "engine/ui/ClipArea.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/WornPictures.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"

namespace {
std::int64_t lastDressed = -1; // number of the last frame in which Dress() changed an outfit

Color DiscColor(Color tint) {
    constexpr Color BehindDarkOnes{0.78f, 0.74f, 0.95f};
    return UiArt::Brightness(tint) < 0.3f ? BehindDarkOnes : Lerp(tint, Color::White, 0.55f);
}
} // namespace

NorbleAvatar& NorbleAvatar::Create(std::string name, RectTransform& parent, const NorbleFigure& figure,
                                   const UiPlace& place, bool clip) {
    const float diameter = place.Size.y;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    NorbleAvatar& avatar = root.Object().Add<NorbleAvatar>();
    UiArt::PillStyle rim = UiArt::White;
    rim.BorderWidth = 0;
    Ui::CreateDisc("Rim", root, rim, {.Size = Vec2(diameter)});

    const UiKit::FaceWindow window = UiKit::Window(KitShape::Bean, Vec2(diameter), diameter / 2);
    const Vec2 size = window.Area.Size();
    Image& disc = Ui::CreateImage("Disc", root, UiArt::SolidPill(size, window.CornerRadius), Color::White,
                                  {.Position = window.Area.Center(), .Size = size});
    if (clip)
        disc.Object().Add<PictureMask>();
    else
        disc.Object().Add<UiOverhang>();
    avatar.disc = disc;
    // The creature's size and vertical position, as fractions of the disc's height.
    const float figureSize = clip ? 1.22f : 1.12f, ground = clip ? -0.42f : -0.36f;
    avatar.mascot =
        BootMascot::Create("Mascot", disc.Rect(), nullptr, Color::White, figureSize * size.y, {0, ground * size.y});
    avatar.SetLook(figure);
    return avatar;
}

void NorbleAvatar::SetLook(const NorbleFigure& figure) {
    const Color tint = NorbleClasses::Accent(figure.Class, figure.Color, figure.Variant);
    mascot->SetBody(NorbleClasses::Portrait(figure.Class, figure.Color, figure.Variant), tint);
    mascot->StarEyes = NorbleClasses::HasStarEyes(figure.Level);
    disc->SetTint(DiscColor(tint));
}

void NorbleAvatar::SetOutfit(const CosmeticLook& look) { mascot->SetOutfit(look); }

// Drawing a hat for the first time takes some milliseconds, so only one avatar changes its outfit in a frame.
Task<> NorbleAvatar::Dress(CosmeticLook look) {
    const bool isFelt = Clock::CaptureRate() == 0; // hitches do not matter while frames are captured at a fixed rate
    if (const Task<> pictures = isFelt ? CosmeticCatalog::PrepareWorn(look) : Finished(); !pictures.Done()) {
        co_await pictures;
        co_await Until([] { return std::exchange(lastDressed, Clock::Frame()) != Clock::Frame(); });
    }
    SetOutfit(look);
}

void NorbleAvatar::SetPlayerLook() {
    SetLook({PlayerLook::StyleId(), PlayerLook::ColorId(), PlayerLook::Variant(), PlayerLook::Level()});
    SetOutfit(PlayerLook::Outfit());
}
