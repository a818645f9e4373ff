#pragma once

#include "game/menu/MenuPage.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class ScrollView;
struct ModeDef;

// All game modes as cards in a row. Choosing a card sets the mode that PLAY starts, and closes the page.
class ModeSelectPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "ModeSelectPage";

    // Loads the page's pictures in the background while the menu is open, so that the page opens without a hitch.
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
    void Refresh(); // marks the card of the chosen mode

    void Choose(const ModeDef& mode);
    void Turn(int direction); // scrolls the row by three cards
    float ShareFor(std::size_t card) const;
    float Overflow() const; // how much wider the row is than its visible part
    void KeepArrowsOnScreen();
    void Glide(float dt);
    void ShowCards(float dt);

    std::vector<Card> cards;
    Ref<RectTransform> carousel, content;
    Ref<ScrollView> scroll;
    Ref<UiButton> previous, next;
    float width = 0;       // width of the visible part of the row
    float target = -1;     // scroll position to glide to, from 0 to 1; negative: none
    float clock = 0;       // seconds since the page opened
    float closeTimer = -1; // seconds until the page closes after a choice; negative: no choice yet
};
