#pragma once

#include "engine/scene/Component.h"
#include "game/director/launch/BootCast.h"
#include "game/director/launch/BootDecor.h"
#include "game/director/launch/BootLoading.h"
#include "game/director/launch/BootLogo.h"
#include "game/director/launch/BootNameCard.h"
#include "game/director/launch/BootParticles.h"

#include <memory>

class Image;
class Material;

// The launch screen, shown from the first frame until the game is ready: a splash, a loading bar, for new players a
// card that asks for their name, and a growing hole through which the game appears. BootSequence controls it like this:
//     wait while Stage() is Splash; SetProgress(...) up to 1; wait for LoadingFinished(); Reveal(...)
class BootScreen final : public Component {
public:
    // `playerName` is empty for new players.
    static BootScreen& Create(SceneObject& parent, std::string_view playerName);
    BootScreen();
    ~BootScreen() override;

    // The bar never moves back. A value of 0 with a key only changes the text that says what is being loaded.
    void SetProgress(float value, std::string_view statusKey = {}, std::vector<LocArg> args = {});
    bool LoadingFinished() const; // the bar is full and was shown long enough to read it
    void ShowNamePicker(std::string_view suggestedName, std::function<void(const std::string& name)> confirmed);
    // Opens the hole to the game, removes this screen and then calls `done`.
    void Reveal(std::function<void()> done);

    BootStage Stage() const { return moment.Stage; }
    NamePickerPanel* NamePicker() const { return card.Picker(); } // null before ShowNamePicker
    float RevealProgress() const;

    void Update() override;
    void LateUpdate() override {
        if (unbuilt.empty()) loading.PlaceRider();
    }

private:
    void Build(std::string_view playerName);
    void FinishBuilding();
    void Enter(BootStage stage);
    void OnMascotLanded(BootMascot& mascot, Vec2 place, bool isHero);
    void FitContent();
    void UpdateBackdrop();
    void Finish();

    std::vector<std::function<void()>> unbuilt; // builds the parts of the screen, one per frame
    Ref<RectTransform> root, content, safeArea;
    std::unique_ptr<Material> look; // null without shaders: then the backdrop fades out instead
    Ref<Image> backdrop;
    BootMoment moment;
    float shake = 0; // seconds left
    bool wantsToSkip = false;
    std::function<void()> revealed;

    BootDecor decor;
    BootCast cast;
    BootLogo logo;
    BootLoading loading;
    BootNameCard card;
    BootParticles particles;
};
