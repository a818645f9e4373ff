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

// What one sees from the first frame until the game is there: a splash, a bar that fills, for new players a card that
// asks for their name, and a hole through which the game appears. Whoever starts the game tells it how far he is:
//     wait while Stage() is Splash; SetProgress(...) up to 1; wait for LoadingFinished(); Reveal(...)
class BootScreen final : public Component {
public:
    // The name of a player who has been here before, else none.
    static BootScreen& Create(SceneObject& parent, std::string_view playerName);
    BootScreen();
    ~BootScreen() override;

    // The bar never goes back: 0 with a key only says what happens now.
    void SetProgress(float value, std::string_view statusKey = {}, std::vector<LocArg> args = {});
    bool LoadingFinished() const; // and it was there long enough to be read
    void ShowNamePicker(std::string_view suggestedName, std::function<void(const std::string& name)> confirmed);
    // When the game is in sight this screen is gone, and then done is called.
    void Reveal(std::function<void()> done);

    BootStage Stage() const { return moment.Stage; }
    NamePickerPanel* NamePicker() const { return card.Picker(); } // none before it is asked for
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

    std::vector<std::function<void()>> unbuilt; // its parts, one of which comes with every frame
    Ref<RectTransform> root, content, safeArea;
    std::unique_ptr<Material> look; // none: the backdrop fades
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
