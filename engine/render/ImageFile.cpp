/*
 * Converts between image files and pictures whose bottom row comes first, and moves the slow part
 * of that work to one worker thread. Decode picks a decoder by the leading bytes, and each decoder
 * returns an error text that is empty on success. ReadLater, Prepare and Save queue jobs that run
 * in order and post their results to the main thread. Prepare and Load share two maps: a path is
 * in reading while its picture is being decoded, then moves to prepared until Load takes it out.
 * The jobs themselves don't touch these maps; only the functions they post do.
 */
#include "engine/render/ImageFile.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "engine/store/WholeFile.h"

#include <condition_variable>
#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <deque>
#include <fmt/format.h>
#include <jpeglib.h>
#include <map>
#include <mutex>
#include <png.h>
#include <thread>
#include <webp/decode.h>

namespace fs = std::filesystem;

namespace {
constexpr std::uint64_t MostPixels = 64'000'000;

bool Fits(std::uint64_t width, std::uint64_t height) {
    // Each side is tested alone first, so that the product can't overflow 64 bits. 8000 x 8000 is
    // exactly 64,000,000 and passes; 8001 x 8000 is 64,008,000 and doesn't.
    return width > 0 && height > 0 && width <= MostPixels && height <= MostPixels && width * height <= MostPixels;
}

// The decoders call Fits before this, which keeps both sides within the range of int.
Picture Blank(std::size_t width, std::size_t height) {
    return {static_cast<int>(width), static_cast<int>(height), std::vector<Color32>(width * height)};
}

// libpng stores the top row first, unless the distance between rows is negative.
png_int_32 FromBottom(const Picture& picture) { return -4 * picture.Width; }

std::string DecodePng(std::span<const std::uint8_t> bytes, Picture& into) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return image.message;
    if (!Fits(image.width, image.height)) {
        // After a successful begin, the image holds memory of libpng. png_image_finish_read frees
        // it, so only this early return has to do so itself.
        png_image_free(&image);
        return "too large";
    }
    // libpng converts grey, palette and other files to this format, so each pixel fills the four
    // bytes of a Color32.
    image.format = PNG_FORMAT_RGBA;
    into = Blank(image.width, image.height);
    if (!png_image_finish_read(&image, nullptr, into.Pixels.data(), FromBottom(into), nullptr)) return image.message;
    return {};
}

// The JPEG library reports errors with longjmp, which skips destructors. Objects that own memory must therefore belong
// to the caller or be created before setjmp.
struct JpegFailure {
    // Must stay the first member: error_exit gets a pointer to the manager and casts it to the
    // whole JpegFailure.
    jpeg_error_mgr Manager;
    std::jmp_buf Out;
    char Message[JMSG_LENGTH_MAX];

    jpeg_error_mgr* Install() {
        jpeg_std_error(&Manager);
        // The library's own handler ends the program. This one keeps the message and jumps back to
        // the setjmp of the function that is decoding or encoding.
        Manager.error_exit = [](j_common_ptr codec) {
            auto* failure = reinterpret_cast<JpegFailure*>(codec->err);
            failure->Manager.format_message(codec, failure->Message);
            std::longjmp(failure->Out, 1);
        };
        // Drops warnings, which the library would print to stderr.
        Manager.output_message = [](j_common_ptr) {};
        return &Manager;
    }
};

std::string DecodeJpeg(std::span<const std::uint8_t> bytes, Picture& into, std::vector<JSAMPLE>& row) {
    JpegFailure failure;
    jpeg_decompress_struct codec;
    codec.err = failure.Install();
    // setjmp returns 0 at first, and 1 when error_exit jumps back here from one of the library
    // calls below.
    if (setjmp(failure.Out)) {
        jpeg_destroy_decompress(&codec);
        return failure.Message;
    }
    jpeg_create_decompress(&codec);
    // The library reads straight from these bytes without a copy, so they must stay valid until
    // decoding ends.
    jpeg_mem_src(&codec, bytes.data(), bytes.size());
    jpeg_read_header(&codec, TRUE);
    if (!Fits(codec.image_width, codec.image_height)) {
        jpeg_destroy_decompress(&codec);
        return "too large";
    }
    // Gives three samples per pixel for grey files too, as the row buffer and the loop expect.
    // Colours that the library can't convert to RGB end in the error branch above.
    codec.out_color_space = JCS_RGB;
    jpeg_start_decompress(&codec);
    into = Blank(codec.output_width, codec.output_height);
    row.resize(std::size_t{3} * codec.output_width);
    while (codec.output_scanline < codec.output_height) {
        const int y = into.Height - 1 - static_cast<int>(codec.output_scanline);
        JSAMPROW rows[] = {row.data()};
        jpeg_read_scanlines(&codec, rows, 1);
        for (int x = 0; x < into.Width; ++x) {
            const JSAMPLE* pixel = row.data() + 3 * x;
            into.At(x, y) = Color32(pixel[0], pixel[1], pixel[2]);
        }
    }
    jpeg_finish_decompress(&codec);
    jpeg_destroy_decompress(&codec);
    return {};
}

std::string DecodeWebp(std::span<const std::uint8_t> bytes, Picture& into) {
    WebPDecoderConfig codec;
    if (!WebPInitDecoderConfig(&codec)) return "another version of the library";
    // Reads only the header, so that the size is checked before memory for the pixels is
    // allocated.
    if (WebPGetFeatures(bytes.data(), bytes.size(), &codec.input) != VP8_STATUS_OK) return "damaged";
    const auto width = static_cast<std::size_t>(codec.input.width),
               height = static_cast<std::size_t>(codec.input.height);
    if (!Fits(width, height)) return "too large";
    into = Blank(width, height);
    codec.options.flip = 1; // the bottom row comes first
    codec.output.colorspace = MODE_RGBA;
    // The decoder writes directly into the picture's pixels, so there is no buffer of its own to
    // copy or free.
    codec.output.is_external_memory = 1;
    codec.output.u.RGBA = {.rgba = reinterpret_cast<std::uint8_t*>(into.Pixels.data()),
                           .stride = 4 * into.Width,
                           .size = 4 * into.Pixels.size()};
    return WebPDecode(bytes.data(), bytes.size(), &codec) == VP8_STATUS_OK ? "" : "damaged";
}

// A thread that reads and writes pictures one after the other.
class Worker {
public:
    // Jobs that are still waiting are carried out before the thread ends, because Run returns only
    // when the queue is empty.
    ~Worker() {
        {
            const std::lock_guard lock(mutex);
            ending = true;
        }
        wake.notify_all();
        if (thread.joinable()) thread.join();
    }
    void Add(std::function<void()> work) {
        {
            const std::lock_guard lock(mutex);
            waiting.push_back(std::move(work));
            // The thread starts with the first job. Doing this under the lock keeps two callers
            // from both starting one.
            if (!thread.joinable()) thread = std::thread([this] { Run(); });
        }
        wake.notify_all();
    }
    void Finish() {
        std::unique_lock lock(mutex);
        // A running job has already left the queue, so an empty queue alone doesn't mean that the
        // work is done.
        idle.wait(lock, [this] { return waiting.empty() && !busy; });
    }

private:
    void Run() {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return ending || !waiting.empty(); });
            // With an empty queue, the wait above can only have ended because of the destructor.
            if (waiting.empty()) return;
            const std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            // Set before the lock is released, so that Finish can't find the queue empty and the
            // worker idle while this job runs.
            busy = true;
            // Add can queue more jobs while this one runs, instead of waiting for a whole picture.
            lock.unlock();
            work();
            lock.lock();
            busy = false;
            idle.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable wake, idle;
    std::deque<std::function<void()>> waiting;
    bool busy = false, ending = false;
    std::thread thread;
};

Worker& TheWorker() {
    static Worker worker;
    return worker;
}

// Pictures for Prepare, by resource path: those still being read, and those ready for Load.
std::map<std::string, Task<bool>, std::less<>> reading;
// A picture that couldn't be decoded is kept as an empty optional, so the next Load returns null
// without reading the file again.
std::map<std::string, std::optional<Picture>, std::less<>> prepared;
const Statics::Entry reset{&ImageFile::ResetStatics};
} // namespace

std::optional<Picture> ImageFile::Decode(std::span<const std::uint8_t> bytes, std::string_view name) {
    Picture picture;
    std::vector<JSAMPLE> row;
    const bool isPng = bytes.size() >= 8 && png_sig_cmp(bytes.data(), 0, 8) == 0;
    const bool isJpeg = bytes.size() >= 3 && bytes[0] == 0xff && bytes[1] == 0xd8 && bytes[2] == 0xff;
    // A WebP file is a RIFF container: a tag of four bytes and a size of four bytes come before
    // "WEBP".
    const bool isWebp = bytes.size() >= 12 && std::memcmp(bytes.data() + 8, "WEBP", 4) == 0;
    const std::string error = isPng    ? DecodePng(bytes, picture)
                              : isJpeg ? DecodeJpeg(bytes, picture, row)
                              : isWebp ? DecodeWebp(bytes, picture)
                                       : std::string("neither PNG, JPEG nor WebP");
    if (error.empty()) return picture;
    Log::Error(fmt::format("[Picture] {}: {}", name, error));
    return std::nullopt;
}

std::vector<std::uint8_t> ImageFile::EncodePng(const Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.Width);
    image.height = static_cast<png_uint_32>(picture.Height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the file's size, so one write is enough. The write then sets size to the
    // bytes really used.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<std::uint8_t> bytes(size);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.Pixels.data(), FromBottom(picture), nullptr))
        size = 0;
    bytes.resize(size);
    return bytes;
}

std::vector<std::uint8_t> ImageFile::EncodeJpeg(const Picture& picture, int quality) {
    JpegFailure failure;
    jpeg_compress_struct codec;
    // The library allocates this buffer with malloc and may replace it as it grows, so it is
    // released with free on both ways out.
    unsigned char* made = nullptr;
    unsigned long size = 0;
    std::vector<JSAMPLE> row(3 * static_cast<std::size_t>(picture.Width));
    codec.err = failure.Install();
    if (setjmp(failure.Out)) {
        jpeg_destroy_compress(&codec);
        std::free(made);
        return {};
    }
    jpeg_create_compress(&codec);
    jpeg_mem_dest(&codec, &made, &size);
    codec.image_width = static_cast<JDIMENSION>(picture.Width);
    codec.image_height = static_cast<JDIMENSION>(picture.Height);
    codec.input_components = 3;
    codec.in_color_space = JCS_RGB;
    jpeg_set_defaults(&codec);
    jpeg_set_quality(&codec, quality, TRUE);
    jpeg_start_compress(&codec, TRUE);
    // JPEG wants the top row first, which is the last one in the picture. Alpha is left out, as
    // the format has none.
    for (int y = picture.Height - 1; y >= 0; --y) {
        for (int x = 0; x < picture.Width; ++x) {
            const Color32 pixel = picture.At(x, y);
            JSAMPLE* into = row.data() + 3 * x;
            into[0] = pixel.R;
            into[1] = pixel.G;
            into[2] = pixel.B;
        }
        JSAMPROW rows[] = {row.data()};
        jpeg_write_scanlines(&codec, rows, 1);
    }
    // Only this call writes out the remaining data and sets the final values of made and size, so
    // the copy must come after it.
    jpeg_finish_compress(&codec);
    jpeg_destroy_compress(&codec);
    std::vector<std::uint8_t> bytes(made, made + size);
    std::free(made);
    return bytes;
}

std::unique_ptr<Texture> ImageFile::Load(std::string_view resourcePath, TextureSettings settings) {
    std::optional<Picture> picture;
    // The picture is taken out of the map, so a second Load of the same path reads the file again.
    if (const auto ready = prepared.find(resourcePath); ready != prepared.end())
        picture = std::move(prepared.extract(ready).mapped());
    else
        picture = Read(std::string(resourcePath));
    // Without its entry, a Prepare that is still running discards its picture instead of storing
    // it for a Load that has already happened.
    if (const auto late = reading.find(resourcePath); late != reading.end()) reading.erase(late);
    if (!picture) return nullptr;
    // Replaces the caller's format, since the decoders produce four bytes per pixel.
    settings.Format = PixelFormat::Rgba8;
    auto texture = std::make_unique<Texture>(std::string(resourcePath), picture->Width, picture->Height, settings);
    std::copy(picture->Pixels.begin(), picture->Pixels.end(), texture->Pixels().begin());
    return texture;
}

std::optional<Picture> ImageFile::Read(const std::string& resourcePath) {
    const auto bytes = Resources::Bytes(resourcePath);
    return bytes ? Decode(*bytes, resourcePath) : std::nullopt;
}

// The stop is tested only when the job's turn comes. A job stopped by then never calls done; one
// already running still does.
void ImageFile::ReadLater(std::string resourcePath, std::function<void(std::optional<Picture>)> done,
                          std::stop_token stop) {
    // The worker also runs while the program ends, when the folder of the resources is no longer known.
    const std::optional<fs::path> file = Resources::File(resourcePath);
    if (!file) return done(std::nullopt);
    TheWorker().Add([stop = std::move(stop), path = std::move(resourcePath), file = *file, done = std::move(done)] {
        if (stop.stop_requested()) return;
        const std::string bytes = WholeFile::Read(file).Text.value_or("");
        // The capture is evaluated on the worker, so decoding happens there and only done runs on
        // the main thread. A file that couldn't be read gives empty bytes, which Decode rejects.
        MainThread::Post([done, picture = Decode({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()},
                                                 path)]() mutable { done(std::move(picture)); });
    });
}

Task<> ImageFile::Prepare(std::string resourcePath) {
    if (const auto others = reading.find(resourcePath); others != reading.end()) {
        // A copy, because the entry is erased from the map before the task completes.
        const Task<bool> read = others->second;
        co_await read;
        co_return;
    }
    // The file is read on the calling thread; only the decoding is left to the worker.
    auto bytes = Resources::Bytes(resourcePath);
    if (!bytes) co_return;
    TaskSource<bool> source;
    // Must come before the job below, which moves the path away.
    reading.insert_or_assign(resourcePath, source.Answer());
    TheWorker().Add([source, path = std::move(resourcePath), bytes = std::move(*bytes)]() mutable {
        std::optional<Picture> picture = Decode(bytes, path);
        MainThread::Post([source = std::move(source), path = std::move(path), picture = std::move(picture)]() mutable {
            // If Load was called in the meantime, it has read the file itself and nobody needs this picture.
            if (reading.erase(path) > 0) prepared.insert_or_assign(std::move(path), std::move(picture));
            // Comes after the picture is stored, so that whoever waited can call Load at once and
            // find it.
            source.Complete(true);
        });
    });
    co_await source.Answer();
}

void ImageFile::ResetStatics() {
    // Jobs still on the worker then find no entry for their path and drop their pictures.
    reading.clear();
    prepared.clear();
}

Task<bool> ImageFile::Save(fs::path path, Picture picture, int jpegQuality) {
    TaskSource<bool> source;
    TheWorker().Add([source, path = std::move(path), picture = std::move(picture), jpegQuality]() mutable {
        const bool isJpeg = path.extension() == ".jpg" || path.extension() == ".jpeg";
        const auto bytes = isJpeg ? EncodeJpeg(picture, jpegQuality) : EncodePng(picture);
        const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        // If encoding failed, Replace isn't called and an existing file stays as it was.
        const Result<> written = text.empty() ? Failure{"no picture"} : WholeFile::Replace(path, text);
        if (!written) Log::Error(fmt::format("[Picture] not saved: {}", written.Error()));
        MainThread::Post([source = std::move(source), saved = !!written]() mutable { source.Complete(saved); });
    });
    return source.Answer();
}

// Waits for queued reads as well as saves, but not for the results they have posted to the main
// thread.
void ImageFile::FinishSaving() { TheWorker().Finish(); }
