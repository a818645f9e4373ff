// Takes pictures that the game's own renderer is needed for. They are kept with the sources.
//     take_pictures portraits <resources>
//     take_pictures scenes <width> <height> <name...> <folder>
#include "engine/app/Application.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "tools/pictures/Portraits.h"
#include "tools/pictures/Scenes.h"

#include <cstdlib>
#include <fmt/format.h>

namespace {
class Photographer final : public Component {
public:
    explicit Photographer(std::vector<std::string> given) : arguments(std::move(given)) {}
    void Start() override { Work().Detach(); }

private:
    Task<> Work() {
        const std::string folder = arguments.back();
        if (arguments[0] == "portraits")
            co_await TakePortraits(Object(), folder);
        else
            co_await TakeScenes(Object(), {arguments.begin() + 3, arguments.end() - 1}, folder);
        Application::Quit();
    }
    std::vector<std::string> arguments;
};
} // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> given(arguments + 1, arguments + count);
    const bool isPortraits = given.size() == 2 && given[0] == "portraits";
    if (!isPortraits && (given.size() < 5 || given[0] != "scenes")) {
        fmt::print(stderr, "usage: take_pictures portraits <resources>\n"
                           "       take_pictures scenes <width> <height> <name...> <folder>\n");
        return 2;
    }
    CommandLine::Set(count, arguments);
    const std::unique_ptr<Window> window = Window::Open({.Width = isPortraits ? 512 : std::atoi(given[1].c_str()),
                                                         .Height = isPortraits ? 1024 : std::atoi(given[2].c_str()),
                                                         .Hidden = true});
    const std::unique_ptr<Renderer> renderer = window ? Renderer::Create(*window) : nullptr;
    if (!renderer) return 1;
    Clock::SetCaptureRate(24);
    SceneObject::Create("Photographer").Add<Photographer>(given);
    return Application::Run(window.get());
}
