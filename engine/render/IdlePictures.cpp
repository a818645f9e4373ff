/*
 * Keeps a list of references to pictures and frees or reloads their pixels together. Release hands
 * each unchanged picture a function that reads its file again, and Restore queues reads on the
 * image worker for those still released. areReleased and the stop source make reads that Release
 * has overtaken end without effect.
 */
#include "engine/render/IdlePictures.h"

#include "engine/base/FreedMemory.h"
#include "engine/base/Statics.h"
#include "engine/render/ImageFile.h"

#include <stop_token>
#include <vector>

namespace {
std::vector<Ref<Texture>> pictures;
bool areReleased = false;
std::stop_source reading;
const Statics::Entry reset{&IdlePictures::ResetStatics};

void ReleaseOne(Texture& picture) {
    if (picture.Version() == 1) // unchanged since it was loaded, so it can be read from its file again
        picture.Release([path = picture.Name()] {
            std::optional<Picture> read = ImageFile::Read(path);
            return read ? std::move(read->Pixels) : std::vector<Color32>();
        });
}
} // namespace

void IdlePictures::Add(Texture& picture) {
    pictures.emplace_back(picture);
    if (areReleased) ReleaseOne(picture);
}

void IdlePictures::Release() {
    areReleased = true;
    reading.request_stop();
    std::erase_if(pictures, [](const Ref<Texture>& picture) { return picture.Lost(); });
    for (const Ref<Texture>& picture : pictures) ReleaseOne(*picture);
    FreedMemory::Return();
}

void IdlePictures::Restore() {
    areReleased = false;
    // A stop source can't be reset once stopped, so without a new one the worker would skip these
    // reads.
    reading = std::stop_source();
    for (const Ref<Texture>& wanted : pictures) {
        if (!wanted || !wanted->IsReleased()) continue;
        ImageFile::ReadLater(
            wanted->Name(),
            [wanted](std::optional<Picture> picture) {
                // A read that was already running when Release came ignores the stop, so the flag
                // is tested again here.
                if (wanted && picture && !areReleased) wanted->Restore(picture->Pixels);
            },
            reading.get_token());
    }
}

Task<> IdlePictures::Restore(Ref<Texture> wanted) {
    if (!wanted || !wanted->IsReleased()) co_return;
    TaskSource<bool> source;
    ImageFile::ReadLater(wanted->Name(), [wanted, source](std::optional<Picture> picture) mutable {
        if (wanted && picture) wanted->Restore(picture->Pixels);
        // Completes after a failed read too, or the waiting coroutine would never go on.
        source.Complete(true);
    });
    co_await source.Answer();
}

void IdlePictures::ResetStatics() {
    pictures.clear();
    areReleased = false;
    reading.request_stop();
}
