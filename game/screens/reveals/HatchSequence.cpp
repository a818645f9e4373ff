/*
 * Plays the hatching of an egg as a chain of phases: the egg falls, cracks three times, bursts and
 * gives way to the creature and its result card. Update picks the work for the current phase, and
 * Enter restarts phaseTime at each change. Taps and the back action only hurry the chain along,
 * since timers advance it anyway up to the result. The shells and the rarity title have clocks of
 * their own, because their movement continues from the burst into the result. Finish closes the
 * sequence and hands the result to the caller's function.
 */
#include "game/screens/reveals/HatchSequence.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "game/look/SdfCanvas.h"
#include "game/menu/ShopArt.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <array>
#include <cmath>
#include <memory>
#include <span>

namespace {
constexpr float EggSize = 460, EggFloor = 40, EggHeight = 900; // layout units; the egg falls from EggHeight to EggFloor
constexpr float Cut = 0.48f; // height of the upper half, as a fraction of the egg's, if there is no art for the halves
constexpr int MostCracks = 3;
// Background colour for each rarity. Red makes the golden light of legendary creatures stand out.
constexpr Color Moods[] = {{0.03f, 0.25f, 0.17f}, {0.05f, 0.14f, 0.44f}, {0.25f, 0.06f, 0.48f}, {0.47f, 0.07f, 0.12f}};

std::array<std::unique_ptr<Sprite>, MostCracks> crackSprites;
// Empties the cache. CrackSprite paints a picture again when its slot is empty.
const Statics::Entry reset{[] { crackSprites = {}; }};

// The lines that each crack adds. Positions are fractions of the picture's size.
struct CrackLine {
    // The first picture that contains the line. Later pictures keep it, so the cracks only grow.
    int Stage;
    Vec2 From, To;
};
constexpr CrackLine CrackLines[] = {{0, {0.44f, 0.53f}, {0.48f, 0.5f}},   {0, {0.48f, 0.5f}, {0.52f, 0.555f}},
                                    {0, {0.52f, 0.555f}, {0.56f, 0.51f}}, {1, {0.4f, 0.555f}, {0.44f, 0.53f}},
                                    {1, {0.56f, 0.51f}, {0.6f, 0.545f}},  {1, {0.52f, 0.555f}, {0.535f, 0.6f}},
                                    {2, {0.34f, 0.52f}, {0.4f, 0.555f}},  {2, {0.6f, 0.545f}, {0.665f, 0.51f}},
                                    {2, {0.44f, 0.53f}, {0.43f, 0.485f}}, {2, {0.6f, 0.545f}, {0.615f, 0.585f}}};

// Paints a picture on first use and keeps it. Stage 0 has 3 lines, stage 1 has 6 and stage 2 has
// all 10.
Sprite* CrackSprite(int stage) {
    constexpr float Pixels = 384;
    std::unique_ptr<Sprite>& sprite = crackSprites[static_cast<std::size_t>(stage)];
    if (!sprite) {
        const auto crack = [stage](Vec2 point) {
            // The smallest distance to the chosen lines joins them into one shape, without seams
            // where they meet.
            float nearest = Pixels;
            for (const CrackLine& line : CrackLines)
                if (line.Stage <= stage)
                    nearest = std::min(nearest, Shapes::Capsule{line.From * Pixels, line.To * Pixels, 2.6f}(point));
            return nearest;
        };
        SdfCanvas canvas(static_cast<int>(Pixels), static_cast<int>(Pixels));
        // Limits the painting to the area around the cracks. Lines added to the table must stay
        // inside it, or they are cut off.
        canvas.SetClip(Vec2(0.3f, 0.45f) * Pixels, Vec2(0.7f, 0.63f) * Pixels);
        // The pale shape is 2.4 pixels wider and is painted first, so that it remains as a rim
        // around the dark crack.
        canvas.Fill([crack](Vec2 point) { return crack(point) - 2.4f; }, Color(1, 1, 1, 0.75f), 2.2f);
        canvas.Fill(crack, Color(0.22f, 0.1f, 0.18f, 0.95f), 1.8f);
        sprite = canvas.ToSprite("EggCracks" + std::to_string(stage));
    }
    return sprite.get();
}

Sprite* LoadOptional(const std::string& path) { return path.empty() ? nullptr : ShopArt::Get(path); }

void SetAlpha(const RectTransform& rect, float alpha) {
    std::vector<Image*> images;
    rect.Object().Collect(images);
    // Replaces the whole tint, so this suits only images that are otherwise untinted, like the
    // egg's halves.
    for (Image* image : images) image->SetTint(Color::White.WithAlpha(alpha));
}

// Wraps the time at 1000 seconds, because a float loses the precision for smooth sine waves as the
// value grows.
float Now() { return static_cast<float>(std::fmod(Clock::UnscaledTime(), 1000.0)); }
} // namespace

HatchSequence& HatchSequence::Play(const HatchResult& result, Again again, Done done) {
    HatchSequence& hatch = Create<HatchSequence>("Hatch");
    hatch.result = result;
    hatch.again = std::move(again);
    hatch.onDone = std::move(done);
    // Build reads the result, so the fields have to be set first. The class is required, but the
    // egg may be null.
    hatch.Build();
    return hatch;
}

void HatchSequence::Build() {
    const EggDef* egg = result.Egg;
    eggColor = egg ? egg->Glow : Color::White;
    rarityColor = RarityGlow(result.Class->Rarity);
    // The light's colour is more saturated, because it is added to a violet background.
    rarityLight = rarityColor * rarityColor;
    // Rarer creatures get brighter rays, from 0.35 for the lowest rarity to 0.8 for the highest.
    raysShine = 0.35f + 0.15f * static_cast<float>(result.Class->Rarity);
    eggShadow = Ui::CreateImage("Shadow", Stage(), BootArt::ContactShadow(), Color::White.WithAlpha(0.8f),
                                {.Position = {0, -140}, .Size = {300, 80}});
    const UiPlace whole{.Size = Vec2(EggSize)};
    eggRoot = Ui::CreateRect("Egg", Stage(), {.Position = {0, EggHeight}, .Size = whole.Size});
    Sprite* art = egg ? ShopArt::Get(egg->Art) : nullptr;
    eggImage = Ui::CreateImage("Body", *eggRoot, art, Color::White, whole);
    eggImage->SetKeepsAspect(true);
    crackImage = Ui::CreateImage("Cracks", *eggRoot, nullptr, Color::White, whole);
    crackImage->SetEnabled(false);

    Sprite* top = egg ? LoadOptional(egg->ShellTop) : nullptr;
    Sprite* bottom = egg ? LoadOptional(egg->ShellBottom) : nullptr;
    // Each half falls back on its own to the picture of the whole egg, which then has to be
    // clipped.
    shellTop = Half("Top", top ? top : art, !top, true);
    shellBottom = Half("Bottom", bottom ? bottom : art, !bottom, false);

    tapHint = Ui::CreateLocLabel("TapHint", Stage(), egg && egg->DailyChest ? "hatch.tap_chest" : "hatch.tap",
                                 {.Look = UiTheme::TitleLook(), .Size = 40, .Least = 0.6f},
                                 {.Position = {0, -250}, .Size = {700, 60}});
    tapHint->SetTint(Color::White.WithAlpha(0));
    Glow().SetTint(eggColor.WithAlpha(0));
    Prepare();
    Haptics::Impact(false);
    Sfx::Play(SfxId::PopupOpen, 0.8f);
}

// Loads and paints all pictures before the animation starts, so that it doesn't stutter.
void HatchSequence::Prepare() const {
    // The return value isn't needed. The call fills the cache.
    for (int stage = 0; stage < MostCracks; ++stage) CrackSprite(stage);
    NorbleClasses::Portrait(result.Class->Id, PlayerLook::ColorId(), false);
    UiArt::Star();
    BootArt::Sparkle();
}

// Builds one half of the shell, hidden until the burst. A clipped half shows the whole picture
// through a mask aligned with its outer edge. With Cut at 0.48 the masks are 220.8 and 239.2 units
// high, so together they cover the egg exactly once.
RectTransform& HatchSequence::Half(std::string name, Sprite* sprite, bool clip, bool upper) {
    RectTransform& half = Ui::CreateRect(std::move(name), Stage(), {.Position = {0, EggFloor}, .Size = Vec2(EggSize)});
    RectTransform* holder = &half;
    Vec2 point = Ui::Center;
    if (clip) {
        point = upper ? Ui::Top : Ui::Bottom;
        holder = &Ui::CreateRect("Mask", half, Ui::At(point, {0, 0}, {EggSize, EggSize * (upper ? Cut : 1 - Cut)}));
        holder->Object().Add<ClipArea>();
    }
    Ui::CreateImage("Art", *holder, sprite, Color::White, Ui::At(point, {0, 0}, Vec2(EggSize))).SetKeepsAspect(true);
    half.Object().SetActive(false);
    return half;
}

void HatchSequence::OnTap() {
    // Ignores taps during the first quarter of a second. Later ones cut the intro short.
    if (phase == Phase::Intro && phaseTime > 0.25f) return Enter(Phase::Crack);
    if (phase == Phase::Crack) Crack();
}

// Moves on by one step: another crack, straight to the result, or out of the sequence. It has no
// effect during the intro.
void HatchSequence::Back() {
    if (Closing()) return;
    if (phase == Phase::Crack) return Crack();
    if (phase == Phase::Burst) return ShowResult();
    if (phase == Phase::Result) Finish();
}

void HatchSequence::Enter(Phase next) {
    phase = next;
    phaseTime = 0;
}

void HatchSequence::Crack() {
    // Taps can still arrive in the short time between the last crack and the burst.
    if (cracks >= MostCracks) return;
    ++cracks;
    // Restarts the wait for the next automatic crack, so a tap delays it.
    crackTimer = 0;
    crackImage->SetEnabled(true);
    const bool isChest = result.Egg && result.Egg->DailyChest;
    if (!isChest) crackImage->SetSprite(CrackSprite(cracks - 1)); // only eggs show cracks; the daily gift just shakes
    const auto strength = static_cast<float>(cracks);
    // Pushes the egg to alternating sides and harder each time: 350, then -440, then 530. Update's
    // spring brings it back.
    swaySpeed += (260 + 90 * strength) * (cracks % 2 ? 1.0f : -1.0f);
    const Vec2 middle = eggRoot->Position();
    Shards(middle + Vec2(Random::Range(-60.0f, 60.0f), Random::Range(-20.0f, 80.0f)), 6 + 3 * cracks,
           Lerp(eggColor, Color::White, 0.3f));
    Sparkles(middle, 6, 420, Color::White, 46);
    Haptics::Impact(cracks == MostCracks);
    Sfx::Play(isChest ? SfxId::ChestOpen : SfxId::EggCrack, 1, 1 + 0.07f * strength);
    // The rest belongs to the last crack, which gives the background the colour of the rarity. The
    // rays start invisible and ShowCracks fades them in.
    if (cracks < MostCracks) return;
    Rays().SetTint(rarityLight.WithAlpha(0));
    SetMood(Moods[static_cast<std::size_t>(result.Class->Rarity)]);
}

void HatchSequence::Update() {
    NorbleReveal::Update();
    if (Closing()) return;
    const float dt = UiFx::FrameTime();
    phaseTime += dt;
    // A damped spring that pulls the egg upright. The speed is updated before the position, which
    // keeps the swing from building up.
    swaySpeed += dt * (-260 * sway - 9 * swaySpeed);
    sway += dt * swaySpeed;
    if (phase == Phase::Intro) return ShowIntro();
    if (phase == Phase::Crack) return ShowCracks(dt);
    // From here on the burst has happened, so the shells, the title and the creature have been
    // created.
    DropShells(dt);
    rarityTime += dt;
    rarityTitle->Rect().SetScale(UiAnim::EaseOutBack((rarityTime - 0.2f) / 0.4f, 2.6f));
    // ShowResult changes the phase, so the next check already places the card in the same frame.
    if (phase == Phase::Burst && phaseTime > 0.75f) ShowResult();
    if (phase == Phase::Result) ShowCard();
    Glitter(dt);
    Rays().SetTint(rarityLight.WithAlpha(raysShine + 0.1f * std::sin(3 * Now())));
    // Moves from the current opacity towards 0.7, so the glow doesn't jump when the phase changes.
    Glow().SetTint(rarityLight.WithAlpha(UiAnim::Damp(Glow().Tint().A, 0.7f, 3, dt)));
}

void HatchSequence::ShowIntro() {
    const float a = Clamp01(phaseTime / 0.65f);
    // The fall takes 0.65 seconds. The egg then rests for another 0.1 before the cracking phase
    // begins.
    eggRoot->SetPosition({0, EggHeight - (EggHeight - EggFloor) * Clamp01(UiAnim::EaseOutBounce(a))});
    eggShadow->SetTint(Color::White.WithAlpha(0.8f * a));
    Glow().SetTint(eggColor.WithAlpha(0.55f * Clamp01((phaseTime - 0.3f) / 0.4f)));
    if (phaseTime > 0.75f) Enter(Phase::Crack);
}

void HatchSequence::ShowCracks(float dt) {
    crackTimer += dt;
    const float now = Now(), n = static_cast<float>(cracks);
    // Each crack makes the shaking wider and faster. The amplitude grows from 1.5 to 7.5 and the
    // frequency factor from 14 to 32.
    eggRoot->SetRotation(sway + (2 * n + 1.5f) * std::sin(now * (6 * n + 14)));
    const float tall = 1 + 0.015f * (n + 1) * std::sin(9 * now);
    // The egg gets narrower as it gets taller: a height of 1.03 goes with a width of 0.97.
    eggRoot->SetScale({2 - tall, tall});
    const bool isOpen = cracks == MostCracks;
    tapHint->SetTint(Color::White.WithAlpha(isOpen ? std::max(tapHint->Tint().A - 4 * dt, 0.0f)
                                                   : 0.65f + 0.35f * std::sin(5 * now)));
    // The light shifts a third of the way to the rarity's colour with each crack, so it hints at
    // the result before the egg opens.
    Glow().SetTint(Lerp(eggColor, rarityLight, n / MostCracks).WithAlpha(0.35f + 0.1f * n + 0.08f * std::sin(6 * now)));
    Glow().Rect().SetScale(1 + 0.12f * n);
    if (isOpen) {
        Rays().SetTint(rarityLight.WithAlpha(raysShine * Clamp01(crackTimer / 0.3f)));
        if (crackTimer > 0.45f) Burst();
    } else if (crackTimer > (cracks == 0 ? 1.1f : 0.85f)) {
        // Cracks without a tap, first after 1.1 seconds and then after 0.85 each. An untouched egg
        // bursts about 3.25 seconds into this phase, including the final 0.45.
        Crack();
    }
}

void HatchSequence::Burst() {
    Enter(Phase::Burst);
    eggRoot->Object().SetActive(false);
    tapHint->Object().SetActive(false);
    for (const Ref<RectTransform>& half : {shellTop, shellBottom}) {
        half->Object().SetActive(true);
        // Takes over the egg's tilt at this moment, so the swap to the halves isn't noticeable.
        half->SetRotation(eggRoot->Rotation());
    }
    shellTopVelocity = {Random::Range(-280.0f, 280.0f), 1250};
    shellSpin = Random::Range(-420.0f, 420.0f);
    Flash(0.85f);
    Confetti({0, 60}, 70, 1300);
    Sparkles({0, 60}, 18, 700, Lerp(rarityColor, Color::White, 0.4f), 60);
    Shards({0, 60}, 16, Lerp(eggColor, Color::White, 0.2f));
    RingBurst({0, EggFloor}, rarityColor.WithAlpha(0.9f), 900);
    Haptics::Impact(true);
    Sfx::Play(SfxId::HatchBurst);
    Sfx::Play(SfxId::RevealSting, 0.9f, 1 + 0.06f * static_cast<float>(result.Class->Rarity));
    ScreenFx::Flash(rarityColor, 0.3f, 0.4f);
    ShowRarity();
    ShowNorble();
}

// Shows the rarity as a title. Rare creatures get a larger one.
void HatchSequence::ShowRarity() {
    // Indexed by rarity, as Moods is, so another rarity needs an entry in both tables.
    constexpr float Sizes[] = {48, 56, 64, 76};
    const Rarity rarity = result.Class->Rarity;
    const TextLook look = UiTheme::CandyLook(SkinCatalog::RarityStyle(rarity).Border).WithFace(rarityColor);
    rarityTitle = Ui::CreateLocLabel("RarityTitle", Stage(), SkinCatalog::RarityKey(rarity),
                                     {look, Sizes[static_cast<std::size_t>(rarity)], Ui::OnCapitals, 0.6f},
                                     {.Position = {0, 372}, .Size = {1000, 96}});
    // Stays hidden until Update lets it grow, 0.2 seconds after the burst.
    rarityTitle->Rect().SetScale(0);
}

void HatchSequence::ShowNorble() {
    const NorbleClassDef& def = *result.Class;
    // The variant needs both the player's choice and a sufficient level.
    const bool variant = NorbleCollection::WearsVariant(def.Id) && NorbleClasses::HasVariant(result.Level);
    const std::string color = PlayerLook::ColorId();
    mascot = BootMascot::Create("Norble", Stage(), NorbleClasses::Portrait(def.Id, color, variant),
                                NorbleClasses::Accent(def.Id, color, variant), 380, {0, -14});
    mascot->DropIn(0, 260, 900);
    mascot->Happy(4);
    mascot->IdleHops = true;
    mascot->IdleHopStrength = 600;
    mascot->StarEyes = NorbleClasses::HasStarEyes(result.Level);
}

// Moves the halves of the egg until they have faded out, even if the result is shown already.
void HatchSequence::DropShells(float dt) {
    // The reference is empty once the halves are destroyed, which ends this work for the rest of
    // the sequence.
    if (!shellTop) return;
    shellTime += dt;
    // Gravity for the upper half. Thrown at 1250, it climbs about 300 units in just under half a
    // second and then falls.
    shellTopVelocity.y -= 2600 * dt;
    shellTop->SetPosition(shellTop->Position() + shellTopVelocity * dt);
    shellTop->SetRotation(shellTop->Rotation() + shellSpin * dt);
    // Both halves reach zero opacity at 0.85 seconds, the moment when they are destroyed below.
    // These times have to change together.
    SetAlpha(*shellTop, Clamp01(1 - (shellTime - 0.5f) / 0.35f));
    shellBottom->SetPosition({0, EggFloor - 30 * UiAnim::EaseOutCubic(2 * shellTime)});
    SetAlpha(*shellBottom, Clamp01(1 - (shellTime - 0.45f) / 0.4f));
    // The creature has its own shadow, so the egg's fades out.
    eggShadow->SetTint(Color::White.WithAlpha(0.8f * Clamp01(1 - 4 * shellTime)));
    if (shellTime < 0.85f) return;
    shellTop->Object().Destroy();
    shellBottom->Object().Destroy();
}

// Adds sparkles around the creature, more for rare ones.
void HatchSequence::Glitter(float dt) {
    // Collects fractions of sparkles over the frames and emits the whole ones. The lowest rarity
    // gets none and the highest about 12 per second.
    glitter += 4 * dt * static_cast<float>(result.Class->Rarity);
    for (; glitter >= 1; --glitter)
        Sparkles({Random::Range(-330.0f, 330.0f), Random::Range(0.0f, 340.0f)}, 1, 60,
                 Lerp(rarityColor, Color::White, 0.5f), 46);
}

void HatchSequence::Finish() {
    // Copies the result and the function, so the callback doesn't depend on this object while it
    // closes.
    Close([result = result, done = onDone] {
        if (done) done(result);
    });
}
