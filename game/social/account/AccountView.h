/*
 * Declares the component that fills the account popup. Build must run once before anything else,
 * because Refresh and the field accessors use the widgets that it creates. The accessors let the
 * account actions read what the player typed and clear a password after use.
 */
#pragma once

#include "engine/scene/Component.h"

#include <string_view>

class Image;
class InputField;
class Label;
class LocalizedText;
class RectTransform;
class UiButton;
enum class AuthProvider;
struct AccountInfo;

// The content of the account popup. Refresh updates all of it to the current state of the account.
class AccountView final : public Component {
public:
    void Build(RectTransform& body);
    void Refresh();

    InputField& LinkName() const { return *linkFields.Name; }
    InputField& LinkPass() const { return *linkFields.Pass; }
    InputField& SignName() const { return *signFields.Name; }
    InputField& SignPass() const { return *signFields.Pass; }

private:
    struct Fields {
        // Set by AddFields. Both are empty until Build has run.
        Ref<InputField> Name, Pass;
        void SetInteractable(bool on) const;
    };
    static Fields AddFields(RectTransform& page, float y);
    void BuildStatus(RectTransform& body);
    void BuildLinkPage(RectTransform& page);
    void BuildGoogleRow(RectTransform& page);
    void BuildSignInPage(RectTransform& page);

    void ShowStatus(const AccountInfo* account);
    void ShowGoogle(const AccountInfo* account, bool canAct);
    void ShowLink(const AccountInfo* account, bool canAct);

    Ref<Image> statusIcon;
    Ref<LocalizedText> statusTitle, statusSub, methods, linkNote;
    // The google button stays null if Google isn't offered when the page is built; the others
    // exist after Build.
    Ref<UiButton> retry, google, linkUser, signIn, signOut;
    Ref<Label> warning;
    Fields linkFields, signFields;
    float linkTop = 0; // vertical position of the fields on their page
};
