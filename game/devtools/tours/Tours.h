#pragma once

#include "game/devtools/tours/Tour.h"

class BootScreen;

// Each has a file of its own, and reads like the list of its steps.
namespace Tours {
Task<> Match(Tour tour);          // three pictures of whatever is on the screen
Task<> Boot(BootScreen& screen);  // how a player is greeted; it outlives the screen
Task<> Modes(std::string folder); // the cards in the mode menu

Task<> Menu(Tour tour);
Task<> Lobby(Tour tour);
Task<> Collection(Tour tour);
Task<> Wardrobe(Tour tour);
Task<> Progress(Tour tour);
Task<> Games(Tour tour);
Task<> Results(Tour tour);
Task<> TournamentStages(Tour tour);
Task<> Online(Tour tour);
Task<> Net(Tour tour);
Task<> Server(Tour tour);
Task<> Rooms(Tour tour);
Task<> RoomLobby(Tour tour);
Task<> Safety(Tour tour);

Task<> Overlays(Tour tour);
Task<> UiKit(Tour tour);
Task<> Ads(Tour tour);
Task<> Ui(Tour tour);
Task<> TournamentFlow(Tour tour); // also checks that it runs by itself

// What shops and trailers show of the game.
Task<> StorePictures(Tour tour);
Task<> StoreVideo(Tour tour);

// They press and measure, and leave a report.
Task<> MenuAudit(Tour tour);
Task<> ScreenAudit(Tour tour);
} // namespace Tours
