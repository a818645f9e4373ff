#pragma once

#include "engine/base/Color.h"
#include "engine/render/Drawable.h"

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>

class SceneObject;

// Where everything that is drawn gets its shaders, its shared materials and its objects.
namespace RenderKit {
// Each falls back to a simpler one on devices that can't run it. Looked up once; none when there is none at all.
Shader* UnlitShader();
Shader* BodyShader();
Shader* FaceShader();
Shader* ContactShader(); // of the shadow under a creature
Shader* DropShader();
Shader* TrailShader();
Shader* InkShader();
Shader* MistShader();
Shader* VortexShader();
Shader* RippleShader();
Shader* ShockwaveShader();
Shader* StoneShader();
Shader* WaterShader();
Shader* BeamShader();
Shader* SkyShader();
Shader* LitVertexShader();
Shader* CosmeticShader();
// By path, else by name; then each fallback by either. What this device can't run is returned only when nothing
// else is left.
Shader* FindShader(std::string_view resourcePath, std::string_view shaderName,
                   std::initializer_list<std::string_view> fallbacks);
// Whether creatures are jelly here, or flat colours.
bool HasCustomBodyShader();

// New ones belong to the caller.
std::unique_ptr<Material> CreateMaterial(Shader* shader, std::string name);
std::unique_ptr<Material> CreateUnlit(Color tint);
std::unique_ptr<Material> CreateUnlit(Ref<Texture> texture, Color tint);
std::unique_ptr<Material> CreateBodyMaterial();

// Shared by everything that looks the same: never change them. To tint one object, use its renderer's Overrides.
Material& SharedUnlit(); // white; the colours come from the vertices
Material& ShadowMaterial();
Material& FaceMaterial();
Material& LitVertexMaterial();
Material& CosmeticMaterial();
Material& FoamMaterial();      // on the water around stones
Material& RippleMaterial();    // of rings on the water
Material& ShockwaveMaterial(); // of rings on the ground
Mesh& UnitQuad();              // a square of side 1 in the x-y plane
Mesh& UnitSphere();            // its diameter is 1

// Things that sort by order and neither throw nor catch shadows.
MeshRenderer& AddMeshRenderer(SceneObject& object, Ref<Material> material, int order);
MeshRenderer& CreateMeshObject(std::string name, SceneObject* parent, Ref<Material> material, int order,
                               Ref<Mesh> mesh);
// A square of side 1 that lies flat on the ground.
MeshRenderer& CreateGroundQuad(std::string name, SceneObject* parent, Ref<Material> material, int order);
// Solid things in the light.
MeshRenderer& CreateLitObject(std::string name, SceneObject* parent, Ref<Material> material, Ref<Mesh> mesh,
                              bool castShadows);

// How wide the soft edge of a flat shape must be to look so many pixels wide, in the world.
float FeatherWidth(float pixels);

void ResetStatics();
} // namespace RenderKit
