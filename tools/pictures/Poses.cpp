/*
 * Turns a Pose into a norble that holds still for a picture. Seat hangs the body below a stand at
 * the wanted height, dresses it and returns it. If the pose has a speed, a Runner goes on the
 * stand and writes the same place and velocity back every frame, so the norble looks as if it ran
 * but stays put.
 */
#include "tools/pictures/Poses.h"

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleDecor.h"
#include "game/look/NorbleRenderer.h"
#include "game/player/norbles/NorbleClasses.h"

namespace {
class Runner final : public Component {
public:
    // Copies the body's position, so Seat has to call ResetAt before it adds the Runner.
    Runner(NorbleBody& runner, Vec2 way) : body(runner), place(runner.Position), speed(way) {}
    void Update() override {
        body.Position = place;
        body.Velocity = speed;
        body.SyncTransform();
    }

private:
    NorbleBody& body;
    Vec2 place, speed;
};
} // namespace

NorbleBody& Seat(SceneObject& parent, const Pose& pose) {
    SceneObject& stand = SceneObject::Create("Stand", &parent);
    stand.SetPosition({0, pose.Height, 0});
    NorbleBody& body = SceneObject::Create("Norble", &stand).Add<NorbleBody>();
    body.Setup("name.norble", false, NorbleClasses::BuildStyle(pose.Class, pose.Color, pose.Level, pose.Variant));
    body.ResetAt(pose.Place);
    // A zero speed has no direction to normalize, so such a norble keeps its facing and gets no
    // Runner.
    if (pose.Speed != Vec2(0.0f)) {
        body.Facing = Normalized(pose.Speed);
        stand.Add<Runner>(body, pose.Speed);
    }
    NorbleRenderer& visual = *body.Visual;
    visual.SetOutfit({pose.Hat, pose.Accessory, pose.Eyes, pose.Mouth, pose.Skin});
    visual.LookOverride = pose.Look;
    if (pose.Cheers) visual.Cheer(100);
    NorbleDecor::Apply(visual, pose.Level, visual.Style().AccentColor);
    return body;
}
