// The message box of the start, where the screens of the game are not loaded yet: a text and one or two buttons, out of
// the program's own content. It answers all who ask through MessageBoxPort until somebody else installs himself there.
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

  // Without a text for it the second button is not there.
  static void Open(MessageBoxPort::Box a_box, const Ref<LocalizationText>& a_okText,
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
