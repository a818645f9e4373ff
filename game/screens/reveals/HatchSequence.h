#pragma once

#include "game/player/norbles/NorbleCollection.h"
#include "game/screens/reveals/NorbleReveal.h"

#include <functional>
#include <optional>

class BootMascot;
class Label;
class UiButton;
class UiProgressBar;

// Shows how an egg or the daily gift opens: it drops in, cracks three times and bursts, and a creature hops out. This
// is only the animation. The player owns the creature already.
//     if (const std::optional<HatchResult> hatched = NorbleCollection::Hatch(&egg)) HatchSequence::Play(*hatched);
class HatchSequence final : public NorbleReveal {
public:
    using Done = std::function<void(const HatchResult&)>;
    // A function that buys and opens another egg of the same kind, at the price shown on the button.
    using Again = std::function<std::optional<HatchResult>()>;

    enum class Phase { Intro, Crack, Burst, Result };

    // Calls `done` when the reveal has closed, once for each egg.
    static HatchSequence& Play(const HatchResult& result, Again again = {}, Done done = {});

    Phase CurrentPhase() const { return phase; }

    void OnTap() override;
    void Back() override;
    bool ShowingResult() const override { return phase == Phase::Result; }
    void Update() override;

private:
    void Build();
    RectTransform& Half(std::string name, Sprite* sprite, bool clip, bool upper);
    void Prepare() const;
    void Enter(Phase next);
    void Crack();
    void Burst();
    void ShowRarity();
    void ShowNorble();

    void ShowIntro();
    void ShowCracks(float dt);
    void DropShells(float dt);
    void Glitter(float dt);
    void ShowCard();

    void ShowResult();
    void AddFacts(RectTransform& card);
    void AddButtons();
    void ShowAgainPrice();
    void Use();
    void Finish();
    void OpenAgain();

    HatchResult result;
    Done onDone;
    Again again;
    Price price; // price on the button that opens another egg

    Phase phase = Phase::Intro;
    // Seconds since the phase began, the egg last cracked, it burst, and the title appeared.
    float phaseTime = 0, crackTimer = 0, shellTime = 0, rarityTime = 0;
    int cracks = 0;
    float sway = 0, swaySpeed = 0; // tilt of the egg in degrees, and its speed in degrees a second
    Vec2 shellTopVelocity{0.0f};
    float shellSpin = 0;
    float glitter = 0; // sparkles still to appear; the fraction carries over to the next frame
    Color eggColor, rarityColor, rarityLight;
    float raysShine = 0; // alpha of the light rays; higher for rare creatures

    Ref<RectTransform> eggRoot, shellTop, shellBottom, resultCard, buttons;
    Ref<Image> eggImage, crackImage, eggShadow;
    Ref<Label> tapHint, rarityTitle;
    Ref<BootMascot> mascot;
    Ref<UiProgressBar> copiesBar;
    Ref<UiButton> againButton;
};
