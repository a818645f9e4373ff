#pragma once

#include "engine/base/Color.h"
#include "engine/render/Drawable.h"

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>

class SceneObject;

// Provides shaders, shared materials and meshes, and creates the objects that draw them.
namespace RenderKit {
// The game's shaders. Each falls back to a simpler one on devices that can't run it, and is null when there is no
// shader at all. Looked up only once.
Shader* UnlitShader();
Shader* BodyShader();
Shader* FaceShader();
Shader* ContactShader(); // shader for the shadow under a creature
Shader* DropShader();
Shader* BubbleShader(); // shader for the bubble of a pearl shield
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
// Finds a shader by its resource path or its name, else the first fallback that works. Returns a shader that this
// device can't run only when nothing else is left.
Shader* FindShader(std::string_view resourcePath, std::string_view shaderName,
                   std::initializer_list<std::string_view> fallbacks);
// Whether this device can draw creatures as jelly. Otherwise they get flat colours.
bool HasCustomBodyShader();

// Create new materials, which belong to the caller.
std::unique_ptr<Material> CreateMaterial(Shader* shader, std::string name);
std::unique_ptr<Material> CreateUnlit(Color tint);
std::unique_ptr<Material> CreateUnlit(Ref<Texture> texture, Color tint);
std::unique_ptr<Material> CreateBodyMaterial();

// Shared materials and meshes: never change them. To tint a single object, use its renderer's Overrides.
Material& SharedUnlit(); // plain white material; colours come from the vertices
Material& ShadowMaterial();
Material& FaceMaterial();
Material& LitVertexMaterial();
Material& CosmeticMaterial();
Material& FoamMaterial();      // material for foam on the water around stones
Material& RippleMaterial();    // material for rings on the water
Material& ShockwaveMaterial(); // material for rings on the ground
Mesh& UnitQuad();              // mesh of a square with side 1 in the x-y plane
Mesh& UnitSphere();            // mesh of a sphere with diameter 1

// Draw a mesh in the given sorting order. It neither casts nor receives shadows.
MeshRenderer& AddMeshRenderer(SceneObject& object, Ref<Material> material, int order);
MeshRenderer& CreateMeshObject(std::string name, SceneObject* parent, Ref<Material> material, int order,
                               Ref<Mesh> mesh);
// Draws a square of side 1 that lies flat on the ground.
MeshRenderer& CreateGroundQuad(std::string name, SceneObject* parent, Ref<Material> material, int order);
// Draws a solid object that receives shadows.
MeshRenderer& CreateLitObject(std::string name, SceneObject* parent, Ref<Material> material, Ref<Mesh> mesh,
                              bool castShadows);

// Width of a soft edge, in world units, that looks this many pixels wide on the screen.
float FeatherWidth(float pixels);

void ResetStatics();
} // namespace RenderKit
