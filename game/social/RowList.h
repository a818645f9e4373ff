#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"
#include "game/menu/MenuUi.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

// Keeps the rows of a scrolled list up to date. When the items change, the rows of unchanged items are kept and move to
// their new places, so that a press on a row isn't lost. A row is created when it first scrolls into view. The builder
// anchors it to the top centre of the content.
template <class T> class RowList {
public:
    using Builder = std::function<RectTransform&(RectTransform& content, const T& item)>;
    std::function<std::string(const T& item, std::size_t index)> NameOf = [](const T&, std::size_t index) {
        return "Row" + std::to_string(index);
    };

    void Attach(const MenuUi::ScrollParts& list, float first, float step, Builder builder) {
        content = list.Content;
        top = first;
        pitch = step;
        build = std::move(builder);
    }

    void Show(std::vector<T> items) {
        std::vector<Row> before = std::exchange(rows, {});
        float delay = 0;
        for (T& item : items) {
            const auto known =
                std::ranges::find_if(before, [&](const Row& row) { return row.Root && row.Item == item; });
            Row row{.Item = std::move(item)};
            if (known != before.end()) {
                row.Root = std::exchange(known->Root, nullptr);
                row.Y = known->Y;
                row.Age = known->Age;
                Name(row, rows.size());
            } else {
                row.Y = PlaceOf(rows.size());
                row.Age = -delay;
                delay += before.empty() ? Stagger : 0;
            }
            rows.push_back(std::move(row));
        }
        for (const Row& row : before)
            if (row.Root) row.Root->Object().Destroy();
        content->SetSizeDelta({content->SizeDelta().x, top + pitch * static_cast<float>(rows.size())});
        Update(0);
    }

    // Creates rows that have scrolled into view, and moves the others. Call once a frame.
    void Update(float dt) {
        if (!content) return;
        const float seen = content->Position().y, height = content->ParentRect()->Size().y;
        for (std::size_t index = 0; index < rows.size(); ++index) {
            Row& row = rows[index];
            const float place = PlaceOf(index);
            const bool inSight = place + pitch > seen && place < seen + height;
            row.Age += dt;
            row.Y = std::abs(place - row.Y) < 0.5f ? place : UiAnim::Damp(row.Y, place, Haste, dt);
            if (!row.Root && inSight) {
                row.Root = build(*content, row.Item);
                Name(row, index);
            }
            if (!row.Root) continue;
            row.Root->Object().SetActive(inSight);
            if (!inSight) continue;
            row.Root->SetPosition({0, -row.Y - row.Root->Size().y / 2});
            row.Root->SetScale(UiAnim::EaseOutBack(row.Age / Growth, Overshoot));
        }
    }

private:
    // Seconds that a new row takes to pop up, and delay from row to row.
    static constexpr float Growth = 0.3f, Stagger = 0.05f;
    // Strength of the bounce when a new row pops up; with more, rows stick out of the list.
    static constexpr float Overshoot = 0.6f;
    static constexpr float Haste = 14; // speed at which rows move to new places

    struct Row {
        T Item;
        Ref<RectTransform> Root; // the row's widget; null until the row is first visible
        float Y = 0;             // distance from the top of the list to the top of the row
        float Age = 0;           // seconds since the row appeared; negative while it waits for its turn
    };

    void Name(const Row& row, std::size_t index) const { row.Root->Object().SetName(NameOf(row.Item, index)); }
    float PlaceOf(std::size_t index) const { return top + pitch * static_cast<float>(index); }

    std::vector<Row> rows;
    Ref<RectTransform> content;
    float top = 0, pitch = 0;
    Builder build;
};
