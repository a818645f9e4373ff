// Takes the pictures that need the game's renderer, and so a graphics driver. Builds don't make them: they are stored
// with the sources.
//     take_pictures portraits resources
//     take_pictures modes resources
//     take_pictures <scenes...> <folder>
#include "engine/app/Application.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "tools/pictures/Portraits.h"
#include "tools/pictures/Scenes.h"

#include <fmt/format.h>

namespace {
// The order matters: main uses the value as an index into its table of picture sizes.
enum class Subject { Portraits, Modes, Scenes };

// Runs the whole job from inside the application. Start launches Work as a detached task, which
// goes on over many frames while the main loop runs.
class Photographer final : public Component {
public:
    Photographer(Subject what, std::vector<std::string> given) : subject(what), arguments(std::move(given)) {}
    void Start() override { Work().Detach(); }

private:
    Task<> Work() {
        // The last argument is the folder; main makes sure that there are at least two. For single
        // scenes all arguments before it are scene names.
        const std::filesystem::path folder = arguments.back();
        if (subject == Subject::Portraits)
            co_await TakePortraits(Object(), folder);
        else if (subject == Subject::Modes)
            co_await TakeScenes(Object(), NamesOfModeScenes(), folder / "Quorbel/Modes");
        else
            co_await TakeScenes(Object(), {arguments.begin(), arguments.end() - 1}, folder);
        // Reached once the pictures are done; it ends the main loop that main is waiting in.
        Application::Quit();
    }
    Subject subject;
    std::vector<std::string> arguments;
};
} // namespace

int main(int count, char** arguments) {
    // The program's own name counts too, so 3 means a subject or scene and a folder.
    // "take_pictures Party Hats out" has a count of 4 and leaves three strings in `given`.
    if (count < 3) {
        fmt::print(stderr, "usage: take_pictures portraits|modes <resources>\n"
                           "       take_pictures <scenes...> <folder>\n");
        return 2;
    }
    CommandLine::Set(count, arguments);
    const std::vector<std::string> given(arguments + 1, arguments + count);
    const Subject subject = given[0] == "portraits" ? Subject::Portraits
                            : given[0] == "modes"   ? Subject::Modes
                                                    : Subject::Scenes;
    constexpr Int2 Sizes[] = {{512, 1024}, {1024, 640}, {1600, 900}}; // pixels
    const Int2 size = Sizes[static_cast<std::size_t>(subject)];
    const std::unique_ptr<Window> window = Window::Open({.Width = size.x, .Height = size.y, .Hidden = true});
    // Without a window no renderer is tried, so one check covers both failures. The renderer is
    // declared after the window and is therefore destroyed before it.
    const std::unique_ptr<Renderer> renderer = window ? Renderer::Create(*window) : nullptr;
    if (!renderer) return 1;
    Clock::SetCaptureRate(24);
    SceneObject::Create("Photographer").Add<Photographer>(subject, given);
    return Application::Run(window.get());
}
