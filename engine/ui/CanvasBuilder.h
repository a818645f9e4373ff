#pragma once

#include "engine/render/CanvasMesh.h"

#include <vector>

class CanvasGroup;
class ClipArea;
class Graphic;
class PictureMask;
class RectTransform;
class SceneObject;

// Collects the graphics of a canvas, redraws the changed ones and joins them all into one mesh.
class CanvasBuilder {
public:
    // Finds all active graphics below an object, in drawing order.
    void Collect(const SceneObject& root);
    const std::vector<Graphic*>& Graphics() const { return graphics; }

    // Whether something moved, vanished or became ready without notifying the canvas.
    bool HasDrifted(const CanvasMesh& mesh) const;
    // Redraws the graphics that changed and joins them all into the mesh.
    void Build(CanvasMesh& mesh);

private:
    struct Group {
        CanvasGroup* Source;
        int Outer;
        float Alpha = 1;
    };
    struct Clip {
        ClipArea* Area;
        PictureMask* Mask;
        int Outer;
        bool Open = true; // false when the clip has no visible area, so everything in it is hidden
        CanvasClip Shape;
        int Listed = -1; // the clip's index in the mesh; -1 until it is used
    };
    struct Entry {
        Graphic* Shown;
        int Group, Clip;
    };
    struct Hanging {
        const RectTransform* Place;
        std::uint32_t Version;
    };

    static constexpr int Unclipped = -1, Hidden = -2;
    void Collect(const SceneObject& object, int group, int clip);
    void LayOutClips();
    int ClipFor(int clip, Vec2 low, Vec2 high, CanvasMesh& mesh);

    std::vector<Graphic*> graphics;
    std::vector<Entry> entries;
    std::vector<Group> groups;
    std::vector<Clip> clips;
    std::vector<Hanging> hanging; // rectangles to check for movement: an object above has none and gives no notice
    std::uint32_t atlasVersion = 0, glyphVersion = 0;
    bool unfinished = false;
};
