/*
 * Merges three creatures in the player's collection first, then plays the result in three phases.
 * Update runs one step of the current phase each frame: the copies drop in and hop, swirl to a
 * meeting point, and fuse into one figure with a result card. Enter switches the phase and
 * restarts phaseTime, which the steps take their timing from. Gather ends by calling Fuse, which
 * creates the card, button and stars that ShowCard then moves.
 */
#include "game/screens/reveals/MergeSequence.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerLook.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

namespace {
constexpr Vec2 Meeting{0, -40};
constexpr float CardHidden = -700, CardRise = 510; // start position and way up, in layout units
constexpr Color Gold{1, 0.85f, 0.36f};             // colour of the light rays

// Rotates a point around the origin, counterclockwise with y pointing up: {1, 0} turned by 90
// degrees becomes {0, 1}.
Vec2 Turn(Vec2 point, float degrees) {
    const float sine = std::sin(Radians(degrees)), cosine = std::cos(Radians(degrees));
    return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}
// Wraps at 1000 seconds so that the float stays precise enough for smooth sine waves in a long
// session.
float Now() { return static_cast<float>(std::fmod(Clock::UnscaledTime(), 1000.0)); }
} // namespace

// The merge is made before anything is drawn, so removing the reveal early doesn't undo it. Build
// reads `def` and `result`, so both are set first. Only a pointer to `def` is kept: the class must
// outlive the reveal.
MergeSequence* MergeSequence::Play(const NorbleClassDef& def, Done done) {
    const std::optional<MergeResult> result = NorbleCollection::Merge(def.Id);
    if (!result) return nullptr;
    MergeSequence& merge = Create<MergeSequence>("Merge");
    merge.def = &def;
    merge.result = *result;
    merge.onDone = std::move(done);
    merge.Build();
    return &merge;
}

// The checks run in order, so if the config gives two rewards the same level, the first one wins.
// RewardIcon must test in the same order, or text and icon would disagree.
std::string_view MergeSequence::RewardKey(int level) {
    const NorbleCollectionConfig& config = NorbleClasses::Config();
    if (level == config.VariantLevel) return "merge.reward.variant";
    if (level == config.GlowLevel) return "merge.reward.glow";
    if (level == config.AuraLevel) return "merge.reward.aura";
    if (level == config.StarEyesLevel) return "merge.reward.eyes";
    return "merge.reward.stats";
}

UiIcon MergeSequence::RewardIcon(int level) {
    const NorbleCollectionConfig& config = NorbleClasses::Config();
    if (level == config.VariantLevel) return UiIcon::Palette;
    if (level == config.GlowLevel) return UiIcon::Sparkle;
    if (level == config.AuraLevel) return UiIcon::Aura;
    if (level == config.StarEyesLevel) return UiIcon::Eye;
    return UiIcon::ArrowUp;
}

BootMascot& MergeSequence::AddFigure(std::string name, bool variant, int level, float size, Vec2 ground) {
    const std::string color = PlayerLook::ColorId();
    BootMascot& figure = BootMascot::Create(std::move(name), Stage(), NorbleClasses::Portrait(def->Id, color, variant),
                                            NorbleClasses::Accent(def->Id, color, variant), size, ground);
    figure.StarEyes = NorbleClasses::HasStarEyes(level);
    return figure;
}

void MergeSequence::Build() {
    // The copies are drawn at the level before the merge, so they show the variant only if that
    // level already has it.
    const bool variant = NorbleCollection::WearsVariant(def->Id) && NorbleClasses::HasVariant(result.FromLevel);
    for (std::size_t index = 0; index < copies.size(); ++index) {
        const auto place = static_cast<float>(index);
        // Spreads the copies at 90, 210 and 330 degrees on a flattened circle around {0, -70}: the
        // first at {0, 80}, the others near {-260, -145} and {260, -145}.
        starts[index] = Turn({1, 0}, 90 + 120 * place) * Vec2(300, 150) + Vec2(0, -70);
        BootMascot& copy = AddFigure("Copy" + std::to_string(index), variant, result.FromLevel, 210, starts[index]);
        copy.DropIn(0.1f + 0.14f * place, 600, 300);
        copy.Happy(0.8f);
        RectTransform& row = Ui::CreateRect("Stars", copy.Root(), {.Anchor = Ui::Bottom, .Position = {0, -18}});
        StarRow(row, Ui::Center, {0, 0}, result.FromLevel, 26);
        row.Object().SetActive(false);
        copy.Landed = [row = Ref(row)](BootMascot&, float) { row->Object().SetActive(true); };
        copies[index] = copy;
        Glow().SetTint(copy.Tint.WithAlpha(0));
    }
    Ui::CreateLocLabel("Title", Stage(), "merge.title", {UiTheme::TitleLook(), 58, Ui::OnCapitals, 0.6f},
                       {.Position = {0, 340}, .Size = {900, 80}});
    Haptics::Impact(false);
    Sfx::Play(SfxId::Merge);
}

void MergeSequence::OnTap() {
    // Taps in the first 0.4 seconds are ignored, so a hurried double tap doesn't skip the intro.
    if (phase == Phase::Intro && phaseTime > 0.4f) Enter(Phase::Gather);
}

void MergeSequence::Back() {
    if (Closing()) return;
    if (phase == Phase::Intro) return Enter(Phase::Gather);
    if (phase == Phase::Result) Finish();
}

void MergeSequence::Enter(Phase next) {
    phase = next;
    phaseTime = 0;
}

void MergeSequence::Update() {
    NorbleReveal::Update();
    // The base Update may just have destroyed this object; Closing() is true in that case too.
    if (Closing()) return;
    const float dt = UiFx::FrameTime();
    phaseTime += dt;
    if (phase == Phase::Intro)
        ShowCopies(dt);
    else if (phase == Phase::Gather)
        Gather();
    else
        ShowCard(dt);
    // Before the fusion the rays brighten by 0.3 a second up to 0.25, which takes about 0.8
    // seconds. Afterwards their alpha swings between 0.4 and 0.6.
    Rays().SetTint(
        Gold.WithAlpha(fused ? 0.5f + 0.1f * std::sin(3 * Now()) : std::min(Rays().Tint().A + 0.3f * dt, 0.25f)));
}

void MergeSequence::ShowCopies(float dt) {
    constexpr float HopAt = 0.8f;
    Glow().SetTint(Glow().Tint().WithAlpha(0.4f * Clamp01(phaseTime / 0.6f)));
    // True only in the frame in which phaseTime reaches HopAt, so the copies hop once at any frame
    // rate.
    if (phaseTime >= HopAt && phaseTime - dt < HopAt)
        for (const Ref<BootMascot>& copy : copies) copy->Hop(700);
    if (phaseTime > 1.35f) Enter(Phase::Gather);
}

void MergeSequence::Gather() {
    // Smoothstep over one second, so the swirl starts and ends gently: u = 0.25 gives g = 0.156,
    // and u = 0.5 gives 0.5.
    const float u = Clamp01(phaseTime), g = u * u * (3 - 2 * u);
    for (std::size_t index = 0; index < copies.size(); ++index) {
        RectTransform& root = copies[index]->Root();
        // Turning and pulling inward share g: at 0.5 a copy has turned 150 degrees and is halfway
        // to Meeting. At 1 the turned point has no weight left, so the three end exactly on
        // Meeting.
        root.SetPosition(glm::mix(Turn(starts[index], 300 * g), Meeting, g));
        root.SetScale(Vec2(1 + 0.25f * g, 1 - 0.15f * g) * (1 - 0.25f * g));
    }
    Glow().SetTint(Glow().Tint().WithAlpha(0.4f + 0.5f * g));
    Glow().Rect().SetScale(1 + 0.4f * g);
    if (Random::Chance(0.5f))
        Sparkles((1 - g) * Vec2(Random::Range(-200.0f, 200.0f), Random::Range(-120.0f, 160.0f)), 1, 120, Color::White,
                 34);
    if (u >= 1) Fuse();
}

void MergeSequence::Fuse() {
    constexpr float Size = 380, StarsAbove = 30;
    fused = true;
    for (const Ref<BootMascot>& copy : copies) copy->Object().Destroy();
    Flash(1);
    RingBurst({0, 20}, {1, 0.95f, 0.7f, 0.95f}, 1000);
    RingBurst({0, 20}, {1, 0.8f, 0.3f, 0.8f}, 700);
    Confetti({0, 60}, 80, 1400);
    Sparkles({0, 40}, 22, 800, {1, 0.92f, 0.5f}, 60);
    Haptics::Impact(true);

    merged = AddFigure("Merged", NorbleCollection::WearsVariant(def->Id), result.ToLevel, Size, Meeting);
    Glow().SetTint(merged->Tint.WithAlpha(Glow().Tint().A));
    SetMood(UiArt::Purple.Border);
    merged->DropIn(0, 120, 1100);
    merged->Happy(5);
    merged->IdleHops = true;
    merged->IdleHopStrength = 520;
    starAnchor =
        Ui::CreateRect("Stars", Stage(), {.Position = Meeting + Vec2(0, merged->Root().Size().y + StarsAbove)});
    // After a level-up the newest star is left dim here: on reaching level 3 two stars are lit,
    // and ShowNewStar lights the third.
    stars = StarRow(*starAnchor, Ui::Center, {0, 0}, result.ToLevel - (result.LevelUp ? 1 : 0), 44);
    Enter(Phase::Result);
    BuildCard(result.ToLevel);
}

// A merge doesn't always raise the level. Without a level-up the card uses the title, icon and
// texts for a copy instead of those for a reward.
void MergeSequence::BuildCard(int level) {
    const bool isUp = result.LevelUp;
    card = MenuUi::Panel("Result", Stage(), MenuUi::CardOf(UiArt::Gold),
                         {.Position = {0, CardHidden}, .Size = {760, 220}});
    const Ui::Ribbon ribbon = Ui::CreateRibbon("Ribbon", *card, {}, UiArt::Purple,
                                               {.Anchor = Ui::Top, .Position = {0, 6}, .Size = {420, 80}}, 40);
    LocalizedText::Bind(ribbon.Title, isUp ? "merge.level" : "merge.copy_title", {level});
    const MenuUi::ChipParts reward =
        MenuUi::Chip("Reward", *card, {isUp ? RewardIcon(level) : UiIcon::Merge, {}, UiArt::Glass, 26},
                     {.Anchor = Ui::Top, .Position = {0, -96}, .Size = {560, 52}});
    const std::string_view key = isUp ? RewardKey(level) : "merge.copy_reward";
    if (key == "merge.reward.variant")
        LocalizedText::Bind(reward.Text, key, {LocKey{def->VariantNameKey()}});
    else
        LocalizedText::Bind(reward.Text, key, {level});
    Label& bonus = Ui::CreateLabel("Bonus", *card, {}, {UiTheme::HeadingOnCard(), 24, Ui::OnCapitals, 0.6f},
                                   {.Anchor = Ui::Bottom, .Position = {0, 44}, .Size = {680, 34}});
    LocalizedText::Bind(bonus, [gain = result] {
        if (!gain.LevelUp) return Loc::Get("merge.copy_level");
        return Loc::Format("merge.bonus",
                           {NorblesPage::FormatPercent(gain.BonusBefore), NorblesPage::FormatPercent(gain.BonusAfter)});
    });
    UiButton& ok = Ui::CreateButton("Ok", Stage(), {"levelup.great", UiArt::Green, UiIcon::Check, 27},
                                    {.Position = {0, -372}, .Size = {241, 67}});
    ok.Clicked = [this] { Finish(); };
    okButton = ok.Root();
    okButton->SetScale(0);
}

void MergeSequence::ShowCard(float dt) {
    const float t = phaseTime;
    // The card rises from -700 to -190. Clamp01 stops it there even where the easing overshoots 1.
    card->SetPosition({0, CardHidden + CardRise * Clamp01(UiAnim::EaseOutBack(t / 0.45f, 1.4f))});
    okButton->SetScale(UiAnim::EaseOutBack((t - 0.4f) / 0.3f, 2));
    if (result.LevelUp && result.ToLevel <= std::ssize(stars)) ShowNewStar(dt);
}

void MergeSequence::ShowNewStar(float dt) {
    constexpr float PopsAt = 0.25f;
    Image& star = *stars[static_cast<std::size_t>(result.ToLevel) - 1];
    const float grown = Clamp01((phaseTime - PopsAt) / 0.4f);
    // The star stays hidden at scale 0 for 0.25 seconds, grows until 0.65, and then pulses by 10
    // percent.
    star.Rect().SetScale(grown <= 0 ? 0 : UiAnim::EaseOutBack(grown, 3) * (1 + 0.1f * std::sin(6 * Now())));
    if (grown <= 0) return;
    star.SetTint(Color::White);
    if (phaseTime - dt < PopsAt)
        Sparkles(starAnchor->Position() + star.Rect().Position(), 12, 400, {1, 0.9f, 0.4f}, 44);
}

void MergeSequence::Finish() {
    // Captures copies, because the callback runs after this object has been destroyed. Close
    // ignores repeated calls, so `done` runs at most once.
    Close([result = result, done = onDone] {
        if (done) done(result);
    });
}
