#pragma once

#include "game/menu/MenuPage.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class ScrollView;
struct ModeDef;

// All modes as cards in a row. The one that is chosen is what PLAY starts; then the page closes.
class ModeSelectPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "ModeSelectPage";

    // Reads its pictures while the menu stands, so that it opens without a hitch.
    static Task<> Prepare(const MainMenu& menu);

    void ScrollTo(int card);
    void Update() override;

private:
    struct Card {
        const ModeDef* Mode = nullptr;
        Ref<RectTransform> Root;
        Ref<Image> Glow;
        Ref<UiButton> Action;
        UiSpring Pop{0};
    };

    std::string_view TitleKey() const override { return "modes.title"; }
    Vec2 DesignSize() const override { return {1480, 700}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void AddCard(const ModeDef& mode);
    void AddPicture(RectTransform& card, const ModeDef& mode);
    void AddTexts(RectTransform& card, const ModeDef& mode);
    void AddAction(RectTransform& card, const ModeDef& mode);
    void Refresh(); // which one is chosen

    void Choose(const ModeDef& mode);
    void Turn(int direction); // three cards on
    float ShareFor(std::size_t card) const;
    float Hidden() const; // how much longer the row is than its window
    void KeepArrowsOnScreen();
    void Glide(float dt);
    void ShowCards(float dt);

    std::vector<Card> cards;
    Ref<RectTransform> carousel, content;
    Ref<ScrollView> scroll;
    Ref<UiButton> previous, next;
    float width = 0;       // of the row's window
    float target = -1;     // share of the way that the row glides to; below 0: it rests
    float clock = 0;       // seconds since it opened
    float closeTimer = -1; // seconds until it closes, once one is chosen
};
