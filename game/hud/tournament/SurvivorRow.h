#pragma once

#include <array>

class BootMascot;
class RectTransform;
class Tournament;

// Below the standings, where there is room: whoever is still in hops for joy, the best in the middle.
class SurvivorRow {
public:
    explicit SurvivorRow(RectTransform& parent);
    void Fill(const Tournament& tournament, float room); // layout units below the cards
    void Hide();

private:
    std::array<BootMascot*, 5> figures{};
    RectTransform* root;
};
