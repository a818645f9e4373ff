#pragma once

#include "engine/render/CanvasMesh.h"

#include <vector>

class CanvasGroup;
class ClipArea;
class Graphic;
class PictureMask;
class RectTransform;
class SceneObject;

// Gathers what a canvas shows, has it drawn where it changed, and joins it into one mesh.
class CanvasBuilder {
public:
    // Finds everything active below an object, in drawing order.
    void Collect(const SceneObject& root);
    const std::vector<Graphic*>& Graphics() const { return graphics; }

    // Whether something moved, vanished or became ready that nobody told the canvas about.
    bool HasDrifted(const CanvasMesh& mesh) const;
    // Draws the graphics that changed, and joins all.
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
        bool Open = true; // lets anything through at all
        CanvasClip Shape;
        int Listed = -1; // its index in the mesh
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
    std::vector<Hanging> hanging; // below objects without a rectangle, whose moves nobody tells
    std::uint32_t atlasVersion = 0, glyphVersion = 0;
    bool unfinished = false;
};
