#pragma once

// How the camera looks at the lobby island: the whole hero, the hero beside a panel, the island behind a page, or the
// hero up close while others gather.
enum class LobbyShot { Home, Wardrobe, Page, Matchmaking };
