/*
 * Supplies what the tours are built from: taking pictures, waiting for conditions and moving
 * between the game's screens. The Snap functions all end in SnapFile, which starts a save in the
 * background and keeps its task in shots; End waits for those tasks before it quits, so a tour
 * that takes pictures should finish with it. Waits for the game go through WaitFor, which polls
 * once per frame up to a limit. Director and Menu dereference the game's instances, so both must
 * exist before a tour uses them.
 */
#include "game/devtools/tours/Tour.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/devtools/CaptureTours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/hud/HudView.h"
#include "game/menu/MainMenu.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>

Tour::Tour(std::string path, float delay) : Path(std::move(path)), Delay(delay) {}

std::string Tour::Folder() const {
    const std::filesystem::path folder = std::filesystem::path(Path).parent_path();
    // A path such as "tour.png" has no parent folder. The "." lets callers append "/" and a name
    // without ending up at the root of the disk.
    if (folder.empty()) return ".";
    std::error_code error; // a failure to create the folder is ignored here: saving the first picture will report it
    std::filesystem::create_directories(folder, error);
    return folder.string();
}
std::string Tour::File() const { return std::filesystem::path(Path).filename().string(); }
std::string Tour::Name() const { return std::filesystem::path(Path).stem().string(); }

GameBootstrap& Tour::Director() { return *GameBootstrap::Instance(); }
MainMenu& Tour::Menu() { return *MainMenu::Instance(); }

Task<> Tour::Snap(float after, int number) { return SnapFile(after, CaptureTours::NameOf(Path, number)); }

// The count includes pictures from the other Snap functions: after two calls of SnapNamed, this
// one takes number 3.
Task<> Tour::Snap(float after) { return Snap(after, ShotCount() + 1); }

Task<> Tour::SnapAs(float after, std::string_view content) {
    return SnapFile(after, fmt::format("{}/{}_{}", Folder(), content, File()));
}

Task<> Tour::SnapNamed(float after, std::string_view content) {
    // Name has no ending, so ".png" is added here, while SnapAs gets its ending from File.
    return SnapFile(after, fmt::format("{}/{}_{}.png", Folder(), Name(), content));
}

Task<> Tour::SnapCleanAs(float after, std::string_view content) {
    // Built before the first wait, because a string_view doesn't own its text and the caller's
    // text might be gone when this coroutine resumes.
    const std::string file = fmt::format("{}/{}_{}", Folder(), content, File());
    co_await RealSeconds(after);
    co_await ClearToasts();
    co_await SnapFile(0, file);
}

Task<> Tour::SnapFile(float after, std::string file) {
    if (after > 0) co_await RealSeconds(after);
    const Picture picture = co_await CaptureTours::Take(Scale);
    if (WantsSheet()) sheet.Add(picture);
    shots.push_back(ImageFile::Save(std::move(file), picture));
    co_await NextFrame();
}

bool Tour::WantsSheet() { return CommandLine::Has("-norbleshotsheet"); }

Task<> Tour::End() {
    // The sheet joins the list, so its failure also affects the exit code and it counts in the
    // log: five pictures and a sheet make 6 files.
    if (WantsSheet() && !shots.empty())
        shots.push_back(ImageFile::Save(fmt::format("{}/sheet_{}.png", Folder(), Name()), sheet.Make()));
    bool saved = true;
    // The &= awaits each task even after one has failed. With && the rest would be skipped, and
    // the game could quit while they were still being saved.
    for (const Task<bool>& shot : shots) saved &= co_await shot;
    Log::Info(fmt::format("[Quorbel] {} files in {}", shots.size(), Folder()));
    Application::Quit(saved ? 0 : 1);
}

Task<bool> Tour::WaitFor(std::string what, std::function<bool()> condition, float most) {
    const double end = Clock::UnscaledTime() + static_cast<double>(most);
    // The condition is tested before the clock, so one that already holds returns true without
    // waiting a frame. Unscaled time keeps slow motion or a pause from stretching the limit.
    while (!condition()) {
        if (Clock::UnscaledTime() >= end) {
            Log::Warning(fmt::format("[Quorbel] The tour waited {} s for {}", most, what));
            co_return false;
        }
        co_await NextFrame();
    }
    co_return true;
}

void Tour::StartMatch(const ModeDef& mode) {
    Menu().Hide();
    Director().Matches().StartGameMode(mode);
    // Needed after StoreMatch::ShowPodium, which hides the HUD.
    Director().Hud().Hidden = false;
    Director().Arrive(GameBootstrap::Flow::Match);
}

Task<bool> Tour::EnterMatch() {
    Menu().PressPlay();
    return WaitFor("a match", [] { return Director().CurrentFlow() == GameBootstrap::Flow::Match; });
}

Task<> Tour::PassCountdown(float most) {
    // A missing round ends the wait too, so returning doesn't prove that a round is running.
    co_await WaitFor(
        "the countdown", [] { return !Director().Round() || Director().Round()->Phase() != RoundPhase::Countdown; },
        most);
}

Task<> Tour::ReachResults(float most) {
    co_await WaitFor(
        "the results", [] { return !Director().Round() || Director().Round()->Phase() == RoundPhase::Results; }, most);
}

Task<> Tour::LeaveMatch() {
    Director().Matches().ReturnToMenu();
    co_await WaitFor("the menu", [] { return Director().InMenu(); });
}

void Tour::ThrowBotsOut() {
    constexpr float FarOut = 30; // distance from the centre of the arena to which the bots are moved, in units
    const Match* match = Director().Matches().Current();
    // Keeps each bot's direction and changes only its distance: one that is 5 units out moves to
    // 30. A bot exactly at the centre has no direction to normalize and stays where it is. Without
    // a match the list is empty.
    for (NorbleBody* body : match ? match->Norbles : NorbleList())
        if (!body->IsPlayer && glm::length(body->Position) > 0)
            body->Position = glm::normalize(body->Position) * FarOut;
}

Task<> Tour::ClearToasts() {
    UiToasts::Clear();
    co_await RealSeconds(0.3f);
}

Task<> Tour::ClosePage(float pause) {
    Menu().ClosePage();
    co_await RealSeconds(pause);
}

Task<> Tour::ClosePopups(float pause) {
    UiPopups::CloseAll();
    co_await RealSeconds(pause);
}

void TourHands::ClickFooter(int index) {
    UiPopup* popup = UiPopups::Top();
    if (!popup) return;
    std::vector<UiButton*> buttons;
    popup->Footer().Object().Collect(buttons);
    // Index 5 with two buttons gives min(5, 1), the last one. A negative index turns into a huge
    // number in the cast and also picks the last.
    if (!buttons.empty()) buttons[std::min(static_cast<std::size_t>(index), buttons.size() - 1)]->Click();
}

UiButton* TourHands::FindButton(const SceneObject* root, std::string_view name) {
    std::vector<UiButton*> buttons;
    // With a null root the list stays empty, and the search below returns null.
    if (root) root->Collect(buttons, true);
    const auto found = std::ranges::find(buttons, name, [](const UiButton* button) { return button->Object().Name(); });
    return found == buttons.end() ? nullptr : *found;
}

UiTabs* TourHands::FirstTabs(const SceneObject* root) {
    std::vector<UiTabs*> tabs;
    if (root) root->Collect(tabs);
    return tabs.empty() ? nullptr : tabs.front();
}

SceneObject* TourHands::FindDeep(SceneObject* root, std::string_view name) {
    // A null root is returned as it is, which gives null. An inactive object with the right name
    // is passed over, but its children are still searched, each branch to its end before the next.
    if (!root || (root->IsActive() && root->Name() == name)) return root;
    for (int child = 0; child < root->ChildCount(); ++child)
        if (SceneObject* found = FindDeep(&root->Child(child), name)) return found;
    return nullptr;
}

std::string TourHands::PathOf(const SceneObject& object, const SceneObject* root) {
    std::string path = object.Name();
    // Builds the path from the end: "Tab2", "Tabs/Tab2", "Frame/Tabs/Tab2". Root itself is left
    // out; if it is null or not above the object, the path reaches up to the topmost parent.
    for (const SceneObject* at = object.Parent(); at && at != root; at = at->Parent()) path = at->Name() + "/" + path;
    return path;
}
