#pragma once

#include "game/devtools/tours/Tour.h"

class BootScreen;

// All tours. Each one has its own file, which reads like a list of steps.
namespace Tours {
Task<> Match(Tour tour);          // three pictures of the current screen
Task<> Boot(BootScreen& screen);  // the launch screen and what follows it
Task<> Modes(std::string folder); // pictures for the cards in the mode menu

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
Task<> TournamentFlow(Tour tour); // also checks that a tournament goes on without help

// Pictures and video for app stores and trailers.
Task<> StorePictures(Tour tour);
Task<> StoreVideo(Tour tour);

// These look for faults in the menu and write a report.
Task<> MenuAudit(Tour tour);
Task<> ScreenAudit(Tour tour);
} // namespace Tours
