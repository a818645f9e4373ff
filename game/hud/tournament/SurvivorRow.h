#pragma once

#include <array>

class BootMascot;
class RectTransform;
class Tournament;

// The creatures that are still in the tournament, hopping for joy below the standings, the best one in the middle.
// Hidden if there is not enough room.
class SurvivorRow {
public:
    explicit SurvivorRow(RectTransform& parent);
    void Fill(const Tournament& tournament, float room); // room: free height below the cards, in layout units
    void Hide();

private:
    std::array<BootMascot*, 5> figures{};
    RectTransform* root;
};
