// Asks the player how his town is called, which is his own name among players, too. It sends the name to the account
// service, and says why one is refused. Whoever opens it listens to NameCreated, and closes it then:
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
  static Event<const std::string&> NameCreated;  // the service has taken it
  static LogSubSystem& SubSys;

  TownNamer();
  ~TownNamer() override;

  void DisplayTownNamePrompt();
  // A prompt without a close button stays, unless it is forced.
  void CloseUI(bool a_force) override;
  void SetHeading(const Ref<LocalizationText>& a_text);
  void SetAcceptButtonText(const Ref<LocalizationText>& a_text);
  // The close button is there while somebody listens to it.
  EventToken AddOnCloseButtonClicked(Object* a_owner, std::function<void()> a_handler);
  void RemoveOnCloseButtonClicked(EventToken a_token);
  // Gets the player's new picture, when the name brings him one.
  std::function<void(Ref<Texture>)> OnPlayerAvatarUpdated;

  // Whether a name is worth asking the service, which has rules of its own.
  static bool ValidString(const std::string& a_text);

  // --- Its controls ---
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
  void LetTryAgain();
  Routine SelectCR();

  // Set in the tree.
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
  std::string m_validTownName;  // the last one that could be sent
  Ref<Outline> m_acceptBtnTextOutline;
  Ref<Shadow> m_acceptBtnTextShadow;
  Color m_acceptTextNormalColor;
  Color m_acceptTextOutlineNormalColor;
  Color m_acceptTextShadowNormalColor;
  int32_t m_closeButtonListenerCount = 0;
  int32_t m_acceptClicks = 0;  // since the last refusal
  bool m_validating = false;   // the service is asked
};

}  // namespace qorv
