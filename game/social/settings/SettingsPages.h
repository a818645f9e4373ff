#pragma once

class RectTransform;

// Builds the tabs of the settings. Their rows store every change at once, and follow changes made elsewhere.
namespace SettingsPages {
RectTransform& BuildGeneral(RectTransform& body);
RectTransform& BuildAudio(RectTransform& body);
RectTransform& BuildGraphics(RectTransform& body);
RectTransform& BuildPrivacy(RectTransform& body);
RectTransform& BuildAbout(RectTransform& body);
} // namespace SettingsPages
