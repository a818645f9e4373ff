#include "game/look/NorbleRenderer.h"

#include "game/core/NorbleBody.h"

void NorbleRenderer::Init(NorbleBody& owner, const NorbleStyle& initialStyle) {
    body = owner;
    style = initialStyle;
}

float NorbleRenderer::VisualRadius() const { return body ? body->Radius * 1.22f : 0.0f; }
