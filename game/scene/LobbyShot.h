#pragma once

// Camera views of the lobby island: the whole hero, the hero beside a panel, the island behind a page, and the hero up
// close while players gather for a match.
enum class LobbyShot { Home, Wardrobe, Page, Matchmaking };
