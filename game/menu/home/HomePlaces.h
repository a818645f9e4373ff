#pragma once

class MainMenu;

// The screens that the buttons of the home screen open.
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
