/*
 * Runs a timed sequence over the live game: show something, wait until it has settled, capture it,
 * close it. Each picture is awaited before the next step, and one failed save is enough to make
 * the program exit with 1.
 */
#include "game/devtools/GalleryTour.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "game/devtools/UiKitGallery.h"
#include "game/player/PlayerLook.h"
#include "game/player/SkinCatalog.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"

#include <fmt/format.h>

namespace {
Task<bool> Shoot(std::string path, int number) {
    constexpr std::string_view Ending = ".png";
    // The first picture keeps the path as it is. A path without this ending is never numbered.
    if (number > 1 && path.ends_with(Ending))
        path.replace(path.size() - Ending.size(), Ending.size(), fmt::format("_{}.png", number));
    Glyphs::Finish(); // letters are painted on another thread, which fixed steps leave no time
    co_await NextFrame();
    co_return co_await ImageFile::Save(std::move(path), co_await Application::Capture());
}
} // namespace

bool GalleryTour::IsWanted() { return CommandLine::Has("-norbleshotui"); }

Task<> GalleryTour::Run(std::string path, float delay) {
    // Tabs 0 to 2 become pictures 4 to 6, so a fourth tab would collide with the question.
    constexpr int FirstTabShot = 4, QuestionShot = 7;
    co_await RealSeconds(delay);
    UiToasts::ShowKey("toast.welcome", ToastKind::Reward);
    UiToasts::ShowKey("toast.style", ToastKind::Info,
                      {LocKey{SkinCatalog::StyleOrDefault(PlayerLook::StyleId()).NameKey()}});
    co_await RealSeconds(0.8f);
    bool saved = co_await Shoot(path, 1);
    for (int tab = 0; tab < UiKitGallery::TabCount; ++tab) {
        UiPopup& gallery = UiKitGallery::Open(tab);
        co_await RealSeconds(1.5f);
        saved &= co_await Shoot(path, FirstTabShot + tab);
        gallery.Close();
        // Gives the closing gallery time to leave before the next one opens.
        co_await RealSeconds(0.5f);
    }
    // The last argument is empty, as nobody will answer the question.
    UiPopups::Confirm("gallery.confirm.title", "gallery.confirm.message", {}, "gallery.confirm.yes", {});
    co_await RealSeconds(1.2f);
    saved &= co_await Shoot(path, QuestionShot);
    Application::Quit(saved ? 0 : 1);
}
