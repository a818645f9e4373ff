#pragma once

#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "engine/store/Record.h"

struct BackendOptions;

// Stores the offline backend's records, one JSON file each, in a separate folder for each profile slot.
class MockStore {
public:
    explicit MockStore(const BackendOptions& chosen) : options(chosen) {}

    Files::Path Root() const;
    Files::Path PathOf(std::string_view name) const { return Root() / name; }

    // Reads a record. It is empty if the file does not exist. An unreadable file is renamed, with a warning.
    template <class T> T Read(std::string_view name) const {
        const FileText file = Files::Read(PathOf(name));
        if (!file.Text && file.Error.empty()) return {};
        Result<T> record = file.Text ? Record::FromJson<T>(*file.Text) : Failure{file.Error};
        if (record) return *std::move(record);
        PutAside(name, record.Error());
        return {};
    }

    // Writes a record in the background. A failure is only logged: the game continues with the record in memory.
    template <class T> void Write(std::string_view name, const T& record) const {
        WriteText(name, Record::ToJson(record, JsonLayout::Indented));
    }
    // Writes a record at once and reports failure, for changes that must not be lost.
    template <class T> Result<> WriteNow(std::string_view name, const T& record) const {
        return WriteTextNow(name, Record::ToJson(record, JsonLayout::Indented));
    }
    Result<> WriteTextNow(std::string_view name, std::string text) const;

    // Deletes a record, and the unreadable copies that were renamed.
    Result<> Delete(std::string_view name) const;
    Result<> DeleteAll() const; // deletes all players' records, but keeps the configuration

private:
    void PutAside(std::string_view name, std::string_view why) const;
    void WriteText(std::string_view name, std::string text) const;

    const BackendOptions& options;
};
