/*
 * Checks that files are written completely or not at all, in order, and with errors reported.
 * Files::Write queues a text and returns, Flush waits for the queue, and callbacks run later from
 * MainThread::RunPosted. The helpers produce conditions that are hard to meet by chance: a full
 * disk, a file held by another program, and a record of finished files. Other tests kill a writing
 * process or let two threads write the same file. Each test works in a temporary folder of its
 * own.
 */
#include "engine/store/Files.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "tests/support/TemporaryFolder.h"

#include <csignal>
#include <gtest/gtest.h>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/inotify.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
using Strings = std::vector<std::string>;

// Limits the size of new files, so that writing fails as on a full disk.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &before);
        // Just the soft limit is lowered. The hard limit stays, so the old value can be restored
        // without special rights.
        const rlimit now{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    ~FullDisk() {
        // The limit goes before the handler, so there is no moment when the limit holds and the
        // signal could end the program.
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, oldHandler);
    }

private:
    rlimit before{};
    // By default this signal ends the process when a file grows past the limit; ignored, the write
    // fails with an error instead. As a member initializer this runs before the constructor sets
    // the limit.
    void (*oldHandler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

// Locks a file, as another program might. The game cannot write it until LetGo.
class HeldFile {
public:
    explicit HeldFile(const std::filesystem::path& path)
        : file(open(WholeFile::TemporaryOf(path).c_str(), O_CREAT | O_WRONLY, 0600)) {
        // The lock is on the temporary file that a writer needs first. It belongs to the open
        // descriptor, so closing that releases it.
        flock(file, LOCK_EX);
    }
    ~HeldFile() { LetGo(); }
    void LetGo() {
        if (file >= 0) close(file);
        // Marks the file as closed, so the destructor does nothing after an earlier LetGo.
        file = -1;
    }

private:
    int file;
};

// Records the names of all files that are written to a folder, in order.
class FolderWatch {
public:
    explicit FolderWatch(const std::filesystem::path& folder) {
        // A text is written to a temporary file and renamed into place, so this event marks a
        // finished file. The watch must exist before the first write.
        inotify_add_watch(events, folder.c_str(), IN_MOVED_TO);
    }
    ~FolderWatch() { close(events); }
    Strings Written() const {
        Strings names;
        alignas(inotify_event) char buffer[4096];
        // Does not block: if nothing was written, the length is -1 and the loop does not run.
        const ssize_t length = read(events, buffer, sizeof buffer);
        for (const char* at = buffer; at < buffer + length;) {
            const auto* event = reinterpret_cast<const inotify_event*>(at);
            names.emplace_back(event->name);
            // Events vary in size, as len counts the name together with its padding.
            at += sizeof(inotify_event) + event->len;
        }
        return names;
    }

private:
    int events = inotify_init1(IN_NONBLOCK);
};
} // namespace

TEST(Files, TellMissingEmptyAndUnreadableApart) {
    const TemporaryFolder folder;
    // The missing folders on the way are created as well.
    EXPECT_TRUE(Files::WriteNow(folder / "saves/deep/empty.json", ""));
    const FileText empty = Files::Read(folder / "saves/deep/empty.json");
    EXPECT_TRUE(empty.Text == "" && empty.Error.empty());
    // A missing file is no error: there is neither a text nor a message. A folder in place of a
    // file gives a message.
    const FileText missing = Files::Read(folder / "none.json");
    EXPECT_TRUE(!missing.Text && missing.Error.empty());
    const FileText unreadable = Files::Read(folder / "saves");
    EXPECT_TRUE(!unreadable.Text && !unreadable.Error.empty());
}

TEST(Files, WriteOnlyTheNewestOfSeveralWaitingTexts) {
    const TemporaryFolder folder;
    const FolderWatch watch(folder.Path());
    // Holds up the first write, so the others are still waiting when the newer text for a arrives.
    HeldFile held(folder / "slow");
    int heard = 0;
    // A failure counts 100, so a sum of 4 means four successes. The replaced text gets its
    // callback too.
    const auto count = [&](const Result<>& result) { heard += result ? 1 : 100; };
    Files::Write(folder / "slow", "1", count);
    Files::Write(folder / "a", "old", count);
    Files::Write(folder / "b", "1", count);
    // Names the same file as a. The new text takes the place of the old one in the queue, so a is
    // still written before b.
    Files::Write(folder / "sub/../a", "new", count);
    std::thread release([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        held.LetGo();
    });
    EXPECT_EQ(Files::Read(folder / "a").Text, "new"); // waits until the file has been written
    Files::Flush();
    EXPECT_EQ(watch.Written(), (Strings{"slow", "a", "b"}));
    EXPECT_EQ(heard, 0);
    MainThread::RunPosted();
    EXPECT_EQ(heard, 4);
    release.join();
}

TEST(Files, KeepTheOldTextWhenTheDiskIsFull) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Files::WriteNow(folder / "profile", "old"));
    // An ordinary file stands where the second write needs a folder, so that write must fail.
    folder.Put("file", "");
    const Log::Recorder log;
    std::string error;
    {
        // The limit is 4 MiB and the text 5 MiB, so writing breaks off partway.
        const FullDisk full(4 << 20);
        Files::Write(folder / "profile", std::string(5 << 20, 'x'),
                     [&](const Result<>& result) { error = result.Error(); });
        Files::Write(folder / "file/below", "no folder");
        // The writes must happen inside this block, while the limit holds.
        Files::Flush();
    }
    MainThread::RunPosted();
    EXPECT_NE(error.find("profile"), std::string::npos) << error;
    EXPECT_EQ(log.Count("file"), 1); // this write has no callback, so its error goes to the log
    EXPECT_EQ(Files::Read(folder / "profile").Text, "old");
    EXPECT_EQ(Files::List(folder.Path()), (Strings{"file", "profile"}));
    EXPECT_FALSE(Files::WriteNow(folder / "file/below", ""));
}

TEST(Files, DoNotReplaceAPipe) {
    const TemporaryFolder folder;
    const std::filesystem::path pipe = folder / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    // Renaming a finished file over the pipe would succeed and replace it, so the writer has to
    // refuse because of what the path is.
    EXPECT_FALSE(Files::WriteNow(pipe, "text"));
    EXPECT_TRUE(std::filesystem::is_fifo(pipe));
}

TEST(Files, AreCompleteWheneverTheProgramIsKilled) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder / "save";
    constexpr std::size_t Length = 300000;
    // Provides a whole text in case the first writer is killed before it finishes one.
    ASSERT_TRUE(WholeFile::Replace(file, std::string(Length, 'a')));
    for (int round = 0; round < 40; ++round) {
        const pid_t writer = fork();
        if (writer == 0)
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1))
                if (!WholeFile::Replace(file, std::string(Length, letter))) _exit(1);
        // The delay grows from 500 to 8729 microseconds, so the kill hits different stages of
        // writing.
        usleep(static_cast<useconds_t>(500 + round * 211));
        kill(writer, SIGKILL);
        int status = 0;
        waitpid(writer, &status, 0);
        // Fails if the writer ended by itself, which it does when a write fails.
        ASSERT_TRUE(WIFSIGNALED(status));
        const std::string text = folder.Text("save");
        ASSERT_EQ(text.size(), Length);
        // Every version is a single letter repeated, so a mixture of two would show a second
        // letter.
        ASSERT_EQ(text.find_first_not_of(text[0]), std::string::npos);
    }
    // The text is far shorter than what a killed writer may have left in its temporary file, so
    // leftovers would show behind it.
    ASSERT_TRUE(WholeFile::Replace(file, "short"));
    EXPECT_EQ(Files::List(folder.Path()), Strings{"save"}); // half-written temporary files are gone
    EXPECT_EQ(folder.Text("save"), "short");
}

TEST(Files, StayCompleteWhenTwoGamesWriteThem) {
    const TemporaryFolder folder;
    const auto write = [&](char letter) {
        // The lengths differ by letter, 197000 for a and 198000 for b, so a mixture would show in
        // the letters or as a leftover tail.
        for (int round = 0; round < 50; ++round)
            ASSERT_TRUE(WholeFile::Replace(folder / "settings", std::string(100000 + 1000 * letter, letter)));
    };
    std::thread one(write, 'a'), other(write, 'b');
    one.join();
    other.join();
    const std::string text = folder.Text("settings");
    EXPECT_EQ(text, std::string(text.size(), text[0]));
    EXPECT_EQ(Files::List(folder.Path()), Strings{"settings"});
}

TEST(Files, AreSetAsideWithoutOverwritingOthers) {
    const TemporaryFolder folder;
    for (const char* text : {"first", "second"}) {
        folder.Put("save.json", text);
        EXPECT_TRUE(Files::SetAside(folder / "save.json"));
    }
    // Belongs to save_2.json, although its name also begins with save, so deleting the files set
    // aside for save.json must leave it alone.
    folder.Put("save_2.damaged.json", "another one's");
    EXPECT_EQ(folder.Text("save.damaged.json"), "first");
    EXPECT_EQ(folder.Text("save.damaged2.json"), "second");
    EXPECT_TRUE(Files::DeleteSetAside(folder / "save.json"));
    EXPECT_EQ(Files::List(folder.Path()), Strings{"save_2.damaged.json"});
}

TEST(Files, MoveDeleteAndList) {
    const TemporaryFolder folder;
    Files::Write(folder / "crash_2.json", "2");
    Files::Write(folder / "crash_1.json", "1");
    Files::Write(folder / "notes.txt", "n");
    // Nothing was flushed, so List itself has to take the waiting writes into account. The names
    // come sorted, not in the order of writing.
    EXPECT_EQ(Files::List(folder.Path(), "crash_*.json"), (Strings{"crash_1.json", "crash_2.json"}));
    // Moving replaces a file that is already there.
    EXPECT_TRUE(Files::Move(folder / "crash_2.json", folder / "crash_1.json"));
    EXPECT_EQ(folder.Text("crash_1.json"), "2");
    EXPECT_TRUE(Files::Delete(folder / "notes.txt"));
    // Deleting a file that is already gone counts as success, unlike moving one that does not
    // exist.
    EXPECT_TRUE(Files::Delete(folder / "notes.txt"));
    EXPECT_EQ(Files::List(folder.Path()), Strings{"crash_1.json"});
    EXPECT_FALSE(Files::Move(folder / "none", folder / "b"));
    EXPECT_TRUE(Files::List(folder / "none").empty());

    // Move to another disk, where the file must be copied because renaming fails.
    const std::filesystem::path elsewhere = "/dev/shm/quorbel-test-move";
    // The checks are skipped where this folder cannot be written.
    if (Files::Move(folder / "crash_1.json", elsewhere)) {
        EXPECT_EQ(Files::Read(elsewhere).Text, "2");
        EXPECT_FALSE(Files::Exists(folder / "crash_1.json"));
        EXPECT_TRUE(Files::Delete(elsewhere));
    }
}
