// Asks the player for the name of the town, which is also the player's name. Sends the name to the account service and
// displays the reason if it is refused. The caller must listen to NameCreated and then close the prompt:
//
//   TownNamer::NameCreated.Add(this, &Profile::OnRenamed);
//   namer->DisplayTownNamePrompt();
#pragma once

#include <functional>
#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class Button;
class Label;
class LocalizationText;
class LocalizedText;
class LogSubSystem;
class Material;
class Outline;
class Picture;
class Shadow;
class TextInput;
class Texture;
enum class PlayerHandleResult : int32_t;

class TownNamer final : public Component, public IQorvUIFocus {
  QORV_TYPE(TownNamer, Component)
 public:
  static Event<const std::string&> NameCreated;  // raised after the service has accepted the name
  static LogSubSystem& SubSys;

  TownNamer();
  ~TownNamer() override;

  // The field starts with a_currentName, which cannot be accepted unchanged.
  void DisplayTownNamePrompt(const std::string& a_currentName = "");
  // Does nothing if the close button is hidden or a request is running, unless a_force is true.
  void CloseUI(bool a_force) override;
  void SetHeading(const Ref<LocalizationText>& a_text);
  void SetAcceptButtonText(const Ref<LocalizationText>& a_text);
  // The close button is visible only while it has at least one of these listeners.
  EventToken AddOnCloseButtonClicked(Object* a_owner, std::function<void()> a_handler);
  void RemoveOnCloseButtonClicked(EventToken a_token);
  // Called with the player's new avatar if one was assigned with the name.
  std::function<void(Ref<Texture>)> OnPlayerAvatarUpdated;

  // Returns true if the name has at least 5 characters, or 3 without two spaces in a row. The service applies further
  // rules.
  static bool ValidString(const std::string& a_text);

  // --- Controls ---
  void ValidateTownName(const std::string& a_text);
  void AcceptButtonClicked();
  void PlayerRejectsTownName();
  void PressedEnter(const std::string& /*a_text*/) {}
  void TownNameConfirmed();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void SetAcceptButtonState(bool a_isUsable);
  void PlayerHandleChangeComplete(PlayerHandleResult a_result);
  void OnNotConnected();
  void EnableRetry();
  Routine SelectCR();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Button> m_closeButton;
  bool m_autoSelect = false;
  Ref<SceneObject> m_TownNamerObj;
  Ref<TextInput> m_NameInputField;
  Ref<Button> m_TownAcceptBtn;
  Ref<Picture> m_acceptBtnImage;
  Ref<LocalizedText> m_acceptBtnText;
  Ref<Label> m_feedbackText;
  Ref<LocalizedText> m_headingText;
  Ref<SceneObject> m_TownNameConfirmObj;
  Ref<Label> m_NameDisplayField;
  Ref<Button> m_TownOKBtn;
  Ref<Button> m_TownRejectBtn;
  Ref<Material> m_grayMaterial;

  Ref<Material> m_defaultShader;
  std::string m_currentName;
  std::string m_validTownName;  // the last valid text of the input field
  Ref<Outline> m_acceptBtnTextOutline;
  Ref<Shadow> m_acceptBtnTextShadow;
  Color m_acceptTextNormalColor;
  Color m_acceptTextOutlineNormalColor;
  Color m_acceptTextShadowNormalColor;
  int32_t m_closeButtonListenerCount = 0;
  int32_t m_acceptClicks = 0;  // taps on the accept button since the last refusal
  bool m_validating = false;   // true while waiting for the service
};

}  // namespace qorv
