/*
 * Runs the mock backend under a clock that is moved by hand. Start creates and initializes a
 * backend; Await and Wait then call Step, which advances time and runs posted work, tasks and the
 * backend. Step uses the backend pointer, so Start must come first. Refusal turns a failed task
 * into a value that tests can compare.
 */
#pragma once

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/backend/BackendError.h"
#include "game/offline/MockBackend.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// The error code and the message with which an operation failed.
struct Refused {
    BackendErrorCode Code;
    std::string Words;

    bool operator==(const Refused&) const = default;
    friend void PrintTo(const Refused& refused, std::ostream* out) {
        *out << static_cast<int>(refused.Code) << " \"" << refused.Words << '"';
    }
};

// A device without a server, where other players are simulated. Time passes only while the test waits.
struct OfflineDevice : testing::Test {
    OfflineDevice() {
        Random::Seed(7);
        Clock::FreezeUtc(1'800'000'000'000);
        Options.DataPath = folder.Path();
        Options.SimulateWorld = true;
        Options.MockLatencyMin = Options.MockLatencyMax = 0.1f;
        Options.LocalPlayerName = [] { return "Deniz"; };
    }
    // This body runs before the members are destroyed, so the backend and the folder still exist
    // during the reset.
    ~OfflineDevice() override { Statics::ResetAll(); }

    // Starts or restarts the game with the same files.
    MockBackend& Start() {
        // The new backend is constructed before the assignment destroys the old one. References
        // from an earlier Start are invalid afterwards.
        backend = std::make_unique<MockBackend>();
        Await(backend->InitializeAsync(Options));
        return *backend;
    }

    void Step(int milliseconds = 50) {
        // Both clocks move by the same amount before any work runs, so that work sees the new
        // time.
        Clock::Advance(static_cast<float>(milliseconds) / 1000);
        Clock::FreezeUtc(Clock::UtcMilliseconds() + milliseconds);
        MainThread::RunPosted();
        Tasks::Run();
        backend->Tick(Clock::UnscaledDelta());
    }
    void Wait(float seconds, int step = 50) {
        for (const double end = Clock::UnscaledTime() + seconds; Clock::UnscaledTime() < end;) Step(step);
    }
    // Loops until the task is done, so the task must end by itself.
    template <class T> T Await(const Task<T>& answer) {
        while (!answer.Done()) Step();
        return answer.Result();
    }
    template <class T> Refused Refusal(const Task<T>& answer) {
        try {
            Await(answer);
        } catch (const BackendException& refused) {
            return {refused.Code, refused.what()};
        }
        return {BackendErrorCode::Unknown, "it did not fail"};
    }

    TemporaryFolder folder;
    BackendOptions Options;
    std::unique_ptr<MockBackend> backend;
};

// Prevents this file from being written while the object exists.
class Unwritable {
public:
    explicit Unwritable(const std::filesystem::path& path) : temporary(WholeFile::TemporaryOf(path)) {
        Files::Flush();
        // A folder that is not empty takes the name of the temporary file, so the file can neither
        // be created there nor replace it.
        std::filesystem::create_directories(temporary / "full");
    }
    ~Unwritable() {
        Files::Flush();
        std::filesystem::remove_all(temporary);
    }

private:
    std::filesystem::path temporary;
};
