#pragma once

#include <string>

struct GraphicsFacts {
    std::string Name;
    std::string Api;         // graphics library, such as "OpenGL ES"
    int MemoryMegabytes = 0; // graphics memory; 0 when unknown, as with OpenGL ES
    bool HasComputeShaders = false;
    bool IsProcessor = false; // true when there is no graphics card, so the processor draws
};

// The device that the game runs on, and the build of the game.
struct DeviceFacts {
    std::string Platform; // such as "Linux" or "Android"
    bool IsMobile = false;
    std::string Model;
    std::string OperatingSystem;
    int MemoryMegabytes = 0;
    int Processors = 1;
    GraphicsFacts Graphics; // facts about the graphics card; empty until the renderer has started
    std::string Version;    // version of the game
    bool IsDevelopmentBuild = false;
};

namespace Device {
const DeviceFacts& Facts();
void SetGraphics(GraphicsFacts graphics); // called by the renderer when it knows the graphics card
void SetFacts(DeviceFacts facts);         // replaces the facts about the device, for tests and for phones

// An id that stays the same in every run on this device, and differs on every other one.
std::string UniqueId();

void ResetStatics();
} // namespace Device
