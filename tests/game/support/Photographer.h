#pragma once

#include "engine/app/Window.h"
#include "engine/render/Renderer.h"

#include <memory>
#include <string>

// Takes pictures of a running game, for eyes: QUORBEL_PICTURES names the folder, or nothing happens.
class Photographer {
public:
    Photographer();
    void Take(const std::string& name);

private:
    const char* folder;
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
};
