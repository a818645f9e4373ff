#pragma once

#include <string>

struct GraphicsFacts {
    std::string Name;
    std::string Api;         // "OpenGL ES"
    int MemoryMegabytes = 0; // 0 where nobody tells, as OpenGL ES does not
    bool HasComputeShaders = false;
    bool IsProcessor = false; // there is no graphics card: the processor draws
};

// What the game runs on, and which build of it runs.
struct DeviceFacts {
    std::string Platform; // "Linux", "Android"
    bool IsMobile = false;
    std::string Model;
    std::string OperatingSystem;
    int MemoryMegabytes = 0;
    int Processors = 1;
    GraphicsFacts Graphics; // empty until there is a renderer
    std::string Version;    // of the application
    bool IsDevelopmentBuild = false;
};

namespace Device {
const DeviceFacts& Facts();
void SetGraphics(GraphicsFacts graphics); // the renderer tells
void SetFacts(DeviceFacts facts);         // tests pretend, and a phone's own layer knows better

// The same in every run on this device, and another on every other one.
std::string UniqueId();

void ResetStatics();
} // namespace Device
