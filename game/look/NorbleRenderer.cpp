#include "game/look/NorbleRenderer.h"

#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Drawable.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleDroplets.h"
#include "game/look/NorbleFace.h"
#include "game/look/NorbleOutfit.h"
#include "game/look/ProceduralTextures.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder.h"
#include "game/scene/RenderKit.h"

namespace {
constexpr float ArrowTime = 4.5f; // seconds for which an arrow points at the local player
constexpr int TeamRingOrder = SortOrder::Marker - 1, TeamLineOrder = SortOrder::Marker + 1;
constexpr Color Gold(1, 0.85f, 0.25f, 0.95f);

struct {
    std::unique_ptr<Material> Trail;
    int Created = 0;
} shared;
const Statics::Entry reset{&NorbleRenderer::ResetStatics};

Material& TrailMaterial() {
    if (!shared.Trail) {
        shared.Trail = RenderKit::CreateMaterial(RenderKit::TrailShader(), "Quorbel_Trail");
        shared.Trail->Set(Material::TextureId, Ref<Texture>(ProceduralTextures::Trail()));
    }
    return *shared.Trail;
}

std::unique_ptr<Mesh> MarkerShape() {
    constexpr Color White = Color::White.WithAlpha(0.75f);
    MeshBuilder ring;
    ring.AddRing(Vec2(0.0f), 1.18f, 1.32f, White, White, 64, 0.04f);
    for (const float middle : {90.0f, 210.0f, 330.0f})
        ring.AddArc(Vec2(0.0f), 1.48f, 0.09f, middle - 14, middle + 14, Gold, 6, true);
    return ring.ToMesh("PlayerMarker");
}

std::unique_ptr<Mesh> ArrowShape() {
    MeshBuilder arrow;
    const auto add = [&](Vec2 left, Vec2 right, Vec2 tip, Color color) {
        const std::uint32_t first = arrow.AddVertex(left, color);
        arrow.AddVertex(right, color);
        arrow.AddVertex(tip, color);
        arrow.AddTriangle(first, first + 1, first + 2);
    };
    add({-0.3f, 0.3f}, {0.3f, 0.3f}, {0, -0.08f}, {0.55f, 0.32f, 0.05f});
    add({-0.21f, 0.25f}, {0.21f, 0.25f}, {0, 0}, {1, 0.84f, 0.2f});
    return arrow.ToMesh("PlayerArrow");
}

std::unique_ptr<Mesh> TeamShape() {
    MeshBuilder ring;
    ring.AddDisk(Vec2(0.0f), Vec2(1.02f), Color::White.WithAlpha(0.22f), Color::White.WithAlpha(0.42f), 48, 0.02f);
    ring.AddRing(Vec2(0.0f), 1.02f, 1.22f, Color::White, Color::White, 64, 0.05f);
    return ring.ToMesh("TeamRing");
}

// The local player's white marker covers the team ring, so this line is drawn on top of it. A white edge remains
// visible.
std::unique_ptr<Mesh> TeamLineShape() {
    MeshBuilder ring;
    ring.AddRing(Vec2(0.0f), 1.04f, 1.27f, Color::White, Color::White, 64, 0.03f);
    return ring.ToMesh("TeamLine");
}
} // namespace

NorbleRenderer::NorbleRenderer() : number(shared.Created++) {}
NorbleRenderer::~NorbleRenderer() = default;

void NorbleRenderer::ResetStatics() { shared = {}; }

void NorbleRenderer::Init(NorbleBody& owner, const NorbleStyle& initialStyle) {
    body = owner;
    phase = Random::Range(0.0f, 10.0f);
    shadow = RenderKit::CreateGroundQuad("Shadow", &Object(), RenderKit::ShadowMaterial(), SortOrder::Shadow).Object();
    if (owner.IsPlayer) BuildPlayerMarks();
    BuildBody();
    BuildTrail();
    face = std::make_unique<NorbleFace>(*root);
    outfit = std::make_unique<NorbleOutfit>(*root);
    droplets = std::make_unique<NorbleDroplets>(Object(), *bodyMaterial);
    SetStyle(initialStyle);
    ResetVisual();
}

void NorbleRenderer::BuildPlayerMarks() {
    markerMesh = MarkerShape();
    arrowMesh = ArrowShape();
    marker =
        RenderKit::CreateMeshObject("Marker", &Object(), RenderKit::SharedUnlit(), SortOrder::Marker, markerMesh.get())
            .Object();
    arrow =
        RenderKit::CreateMeshObject("Arrow", &Object(), RenderKit::SharedUnlit(), SortOrder::Effects, arrowMesh.get())
            .Object();
}

void NorbleRenderer::BuildBody() {
    root = SceneObject::Create("Visual", &Object());
    bodyMaterial = RenderKit::CreateBodyMaterial();
    bodyMesh = std::make_unique<Mesh>("NorbleBody");
    bodyRenderer =
        RenderKit::CreateMeshObject("Body", root.Get(), bodyMaterial.get(), SortOrder::NorbleBase, bodyMesh.get());
    bodyRenderer->CastsShadows = bodyRenderer->ReceivesShadows = true;

    const JellyTemplate& shape = jelly.Template();
    bodyMesh->SetPositions(shape.Rest);
    bodyMesh->SetUvs(shape.Rest);
    bodyMesh->SetTriangles(shape.Triangles);
    jelly.Settle(VisualRadius(), Vec2(0.0f));
    UploadShape();
}

void NorbleRenderer::BuildTrail() {
    SceneObject& object = SceneObject::Create("Trail", &Object());
    object.SetPosition({0, 0.3f, 0});
    trail = object.Add<TrailRenderer>();
    trail->SetLook(TrailMaterial());
    trail->Lifetime = 0.3f;
    trail->MinVertexDistance = 0.08f;
    trail->WidthMultiplier = VisualRadius() * 1.7f;
    trail->Width = Curve::EaseInOut(1, 0);
    trail->CapVertices = 4;
    trail->SetEmitting(false);
}

void NorbleRenderer::UploadShape() {
    jelly.TakeShape();
    jelly.WritePoints(bodyMesh->WritePositions());
    bodyMesh->RecalculateNormals();
    bodyMesh->RecalculateBounds();
}

void NorbleRenderer::SetStyle(const NorbleStyle& newStyle) {
    style = newStyle;
    if (!bodyMaterial) return;
    style.ApplyTo(*bodyMaterial);
    if (trail)
        trail->Colors = {{{0, Lerp(style.AccentColor, Color::White, 0.35f)}, {1, style.AccentColor}},
                         {{0, 0.75f}, {1, 0}}};
}

void NorbleRenderer::SetOutfit(const CosmeticLook& look) {
    if (outfit) outfit->Set(look, *face, *bodyMaterial);
}
const CosmeticLook& NorbleRenderer::Outfit() const {
    static const CosmeticLook nothing;
    return outfit ? outfit->Look() : nothing;
}
float NorbleRenderer::HatHeight() const { return outfit ? outfit->HatHeight * VisualRadius() : 0; }

void NorbleRenderer::SetTeamColor(std::optional<Color> color) {
    if (!teamRing) {
        if (!color || !root) return;
        teamMesh = TeamShape();
        teamMaterial = RenderKit::CreateUnlit(Color::White);
        teamRing = RenderKit::CreateMeshObject("TeamRing", &Object(), teamMaterial.get(), TeamRingOrder, teamMesh.get())
                       .Object();
        if (marker) {
            teamLineMesh = TeamLineShape();
            teamLine = RenderKit::CreateMeshObject("TeamLine", marker.Get(), teamMaterial.get(), TeamLineOrder,
                                                   teamLineMesh.get())
                           .Object();
        }
    }
    hasTeam = color.has_value();
    if (teamLine) teamLine->SetActive(hasTeam);
    if (color && teamMaterial->Has(Material::ColorId)) teamMaterial->Set(Material::ColorId, *color);
    Place();
}

void NorbleRenderer::SetStarEyes(bool on) {
    if (face) face->StarEyes = on;
}
bool NorbleRenderer::StarEyes() const { return face && face->StarEyes; }

void NorbleRenderer::ResetVisual() {
    if (!face || !body) return;
    jelly.Settle(VisualRadius(), body->Velocity);
    popIn = 0;
    volume = 1;
    flash = hopHeight = hopSpeed = happyFor = 0;
    splashedAt.reset();
    arrowFor = body->IsPlayer ? ArrowTime : 0;
    face->Reset();
    outfit->Settle();
    droplets->Clear();
    if (trail) {
        trail->Clear();
        trail->SetEmitting(false);
    }
    Place();
}
