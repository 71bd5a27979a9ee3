// The message box during startup, before the content of the game's screens is loaded: a text with one or two buttons,
// from the content that ships with the program. It is installed as MessageBoxPort until QorvPlatformMessageBox takes
// over.
#pragma once

#include "engine/scene/Component.h"
#include "net/ports/MessageBoxPort.h"

namespace qorv {

class Label;

class PlainMessageBox final : public Component {
  QORV_TYPE(PlainMessageBox, Component)
 public:
  PlainMessageBox();
  ~PlainMessageBox() override;

  // Hides the second button if a_noText is null. Returns null if the content has no such box.
  static PlainMessageBox* Open(MessageBoxPort::Box a_box, const Ref<LocalizationText>& a_okText,
                               const Ref<LocalizationText>& a_noText = nullptr);

  void OnClickOK() { Answer(m_onOK); }
  void OnClickNo() { Answer(m_onNo); }

  void OnStarted() override;

 private:
  Routine GrowCR();
  void Answer(const std::function<void()>& a_callback);

  Ref<SceneObject> m_window;
  Ref<Label> m_title;
  Ref<Label> m_message;
  Ref<Label> m_okText;
  Ref<Label> m_noText;
  Ref<SceneObject> m_noButton;
  std::function<void()> m_onOK;
  std::function<void()> m_onNo;
};

}  // namespace qorv
