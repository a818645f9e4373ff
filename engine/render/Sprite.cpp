/*
 * Sets up a sprite either on a part of a shared texture or on the whole of a texture that it owns.
 */
#include "engine/render/Sprite.h"

Sprite::Sprite(std::string givenName, Ref<Texture> shown, Rect part, Vec2 middle, float density, SpriteBorder edges)
    : name(std::move(givenName)),
      texture(std::move(shown)),
      area(part),
      pivot(middle),
      pixelsPerUnit(density),
      border(edges) {}

// Members are initialised in the order of their declaration: own takes the texture first, and the
// reference and area must then read it from there, since kept is already empty.
Sprite::Sprite(std::string givenName, std::unique_ptr<Texture> kept, float density, SpriteBorder edges)
    : name(std::move(givenName)),
      own(std::move(kept)),
      texture(own.get()),
      area{0, 0, static_cast<float>(own->Width()), static_cast<float>(own->Height())},
      pivot(0.5f, 0.5f),
      pixelsPerUnit(density),
      border(edges) {}
