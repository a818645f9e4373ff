#pragma once

#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "engine/store/Record.h"

struct BackendOptions;

// The records of the offline backend, each in a file of its own. Every slot of the player's profile has its folder.
class MockStore {
public:
    explicit MockStore(const BackendOptions& chosen) : options(chosen) {}

    Files::Path Root() const;
    Files::Path PathOf(std::string_view name) const { return Root() / name; }

    // A new record when there is none. One that can't be read is put aside, with a warning.
    template <class T> T Read(std::string_view name) const {
        const FileText file = Files::Read(PathOf(name));
        if (!file.Text && file.Error.empty()) return {};
        Result<T> record = file.Text ? Record::FromJson<T>(*file.Text) : Failure{file.Error};
        if (record) return *std::move(record);
        PutAside(name, record.Error());
        return {};
    }

    // While play goes on. A failure is only logged: the record in memory still counts.
    template <class T> void Write(std::string_view name, const T& record) const {
        WriteText(name, Record::ToJson(record, JsonLayout::Indented));
    }
    // For what must not succeed unless it is on the disk.
    template <class T> Result<> WriteNow(std::string_view name, const T& record) const {
        return WriteTextNow(name, Record::ToJson(record, JsonLayout::Indented));
    }
    Result<> WriteTextNow(std::string_view name, std::string text) const;

    // With what was put aside.
    Result<> Delete(std::string_view name) const;
    Result<> DeleteAll() const; // of all players; the configuration stays

private:
    void PutAside(std::string_view name, std::string_view why) const;
    void WriteText(std::string_view name, std::string text) const;

    const BackendOptions& options;
};
