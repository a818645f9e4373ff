#include "engine/app/Clipboard.h"

#include "engine/base/Statics.h"

#include <utility>

namespace {
class OwnClipboard final : public Clipboard {
public:
    std::string Read() override { return kept; }
    void Write(const std::string& text) override { kept = text; }

private:
    std::string kept;
};

std::unique_ptr<Clipboard> current;

const Statics::Entry reset{&Clipboard::ResetStatics};
} // namespace

Clipboard& Clipboard::Current() {
    if (!current) current = std::make_unique<OwnClipboard>();
    return *current;
}

void Clipboard::Install(std::unique_ptr<Clipboard> system) { current = std::move(system); }
void Clipboard::ResetStatics() { current.reset(); }
