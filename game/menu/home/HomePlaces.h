#pragma once

class MainMenu;

// Where the buttons of the home screen lead.
enum class HomePlace {
    Events,
    Friends,
    Challenges,
    Season,
    Shop,
    Currencies,
    Norbles,
    Wardrobe,
    Room,
    Champions,
    Profile
};

namespace HomePlaces {
void Open(MainMenu& menu, HomePlace place);
}
