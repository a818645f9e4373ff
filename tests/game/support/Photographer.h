#pragma once

#include "engine/app/Window.h"
#include "engine/render/Renderer.h"

#include <memory>
#include <string>

// Saves pictures of a running game to the folder in QUORBEL_PICTURES, to be checked by eye. Does nothing without it.
class Photographer {
public:
    Photographer();
    void Take(const std::string& name);

private:
    const char* folder;
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
};
