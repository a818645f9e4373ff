/*
 * Stores each player's cloud saves in one JSON file, as a list of items found by key. Loading and
 * saving both read that file anew, so nothing is cached between calls. Saving rewrites the whole
 * file after comparing versions, which keeps a caller with outdated data from overwriting newer
 * progress.
 */
#include "game/offline/MockCloudSave.h"

#include "game/backend/BackendClock.h"
#include "game/backend/BackendError.h"
#include "game/offline/MockBackend.h"

#include <fmt/format.h>

namespace {
struct MockCloudItem {
    std::string Key;
    std::string Json;
    std::int64_t UpdatedUtc = 0;
    std::int64_t Version = 0;

    void Describe(RecordFields& field) {
        field("Key", Key);
        field("Json", Json);
        field("UpdatedUtc", UpdatedUtc);
        field("Version", Version);
    }
};

struct MockCloudFile {
    std::string PlayerId;
    std::vector<MockCloudItem> Items;

    void Describe(RecordFields& field) {
        field("PlayerId", PlayerId);
        field("Items", Items);
    }
    // The pointer is only good until Items grows or the file object goes away.
    MockCloudItem* Find(std::string_view key) {
        const auto found = std::ranges::find(Items, key, &MockCloudItem::Key);
        return found == Items.end() ? nullptr : &*found;
    }
};

CloudRecord RecordOf(const MockCloudItem& item) {
    return {.Key = item.Key, .Json = item.Json, .UpdatedUtc = item.UpdatedUtc, .Version = item.Version};
}
} // namespace

std::string MockCloudSave::FileOf(std::string_view playerId) { return fmt::format("cloud/{}.json", playerId); }

std::optional<CloudRecord> MockCloudSave::Stored(const MockStore& store, std::string_view playerId,
                                                 std::string_view key) {
    auto file = store.Read<MockCloudFile>(FileOf(playerId));
    const MockCloudItem* item = file.Find(key);
    if (!item) return std::nullopt;
    return RecordOf(*item);
}

Task<std::optional<CloudRecord>> MockCloudSave::LoadAsync(std::string key) {
    co_await owner.Latency(1.2f);
    co_return Stored(owner.Store, owner.RequirePlayerId(), key);
}

Task<CloudRecord> MockCloudSave::SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) {
    const std::string player = owner.PlayerId();
    co_await owner.Latency(1.3f);
    // If another account signed in meanwhile, it must not get this progress.
    if (player.empty() || owner.RequirePlayerId() != player)
        throw BackendException(BackendErrorCode::NotSignedIn, "not signed in");

    auto file = owner.Store.Read<MockCloudFile>(FileOf(player));
    file.PlayerId = player;
    MockCloudItem* item = file.Find(key);
    // A key without an item counts as version 0, so its first save must expect 0 and gets 1. If
    // version 2 is stored and the caller expects 1, the exception carries the stored record, which
    // shows the caller the newer data.
    if ((item ? item->Version : 0) != expectedVersion)
        throw CloudConflictException(item ? RecordOf(*item) : CloudRecord());
    if (!item) item = &file.Items.emplace_back(MockCloudItem{.Key = key});
    item->Json = std::move(json);
    item->UpdatedUtc = BackendClock::NowUtc();
    ++item->Version;
    // Written before returning, so that a caller doesn't learn of a version that was not stored.
    if (const Result<> written = owner.Store.WriteNow(FileOf(player), file); !written)
        throw BackendException(BackendErrorCode::Unknown, written.Error());
    co_return RecordOf(*item);
}
