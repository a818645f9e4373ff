#pragma once

class RectTransform;

// What the tabs of the settings show. Each row shows what is stored, whoever stores it, and stores what is switched.
namespace SettingsPages {
RectTransform& BuildGeneral(RectTransform& body);
RectTransform& BuildAudio(RectTransform& body);
RectTransform& BuildGraphics(RectTransform& body);
RectTransform& BuildPrivacy(RectTransform& body);
RectTransform& BuildAbout(RectTransform& body);
} // namespace SettingsPages
