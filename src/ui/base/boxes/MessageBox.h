// Shows a message or a question. Each button calls its callback and then closes the box; closing the box in another way
// calls no callback. The static functions return the open box, or null if it cannot be opened.
//
// The template has the derived class QorvPlatformMessageBox, so the functions of this class open that one, too.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Button;
class Label;
class LocalizationText;
class MadlibBlock;
class Picture;
class Sprite;
class Texture;
class TexturePicture;

class MessageBox : public Component {
  QORV_TYPE(MessageBox, Component)
 public:
  using Callback = std::function<void()>;

  // Describes one button for a caller's message.
  struct ButtonConfig {
    Callback OnClick;
    Ref<LocalizationText> Caption;
    Ref<Sprite> Icon;

    ButtonConfig();
    explicit ButtonConfig(Callback a_onClick, Ref<LocalizationText> a_caption = nullptr, Ref<Sprite> a_icon = nullptr);
    ButtonConfig(Ref<LocalizationText> a_caption, Ref<Sprite> a_icon = nullptr);
    ButtonConfig(const ButtonConfig&);
    ButtonConfig& operator=(const ButtonConfig&);
    ~ButtonConfig();
  };
  // One entry per button slot of the template; nullopt hides the slot.
  using ButtonConfigs = std::vector<std::optional<ButtonConfig>>;

  // A button slot in the template.
  class MessageBoxButton final : public Object {
    QORV_TYPE(MessageBoxButton, Object)
   public:
    MessageBoxButton();
    ~MessageBoxButton() override;

    void Initialize(const std::optional<ButtonConfig>& a_config, const Ref<MadlibBlock>& a_madlibs,
                    Callback a_callback);
    void SetInteractable(bool a_interactable);
    void IgnoreLateTaps();  // until the next Initialize
    void OnClick();

   private:
    Ref<SceneObject> m_object;
    Ref<Button> m_button;
    Ref<Label> m_text;
    Ref<Picture> m_icon;
    std::optional<ButtonConfig> m_config;
    Callback m_callback;
  };

  MessageBox();
  ~MessageBox() override;

  static MessageBox* OK(const Ref<LocalizationText>& a_message, Callback a_callback = nullptr,
                        const Ref<MadlibBlock>& a_madlibs = nullptr, const Ref<Texture>& a_icon = nullptr);
  static MessageBox* NetworkOK(const Ref<LocalizationText>& a_message, Callback a_callback = nullptr,
                               const Ref<MadlibBlock>& a_madlibs = nullptr);
  static MessageBox* OKCancel(const Ref<LocalizationText>& a_message, Callback a_ok, Callback a_cancel = nullptr,
                              const Ref<MadlibBlock>& a_madlibs = nullptr, const Ref<Texture>& a_icon = nullptr);
  static MessageBox* RetryCancel(const Ref<LocalizationText>& a_message, Callback a_retry, Callback a_cancel = nullptr,
                                 const Ref<MadlibBlock>& a_madlibs = nullptr, const Ref<Texture>& a_icon = nullptr);
  static MessageBox* NetworkRetry(const Ref<LocalizationText>& a_message, Callback a_retry,
                                  const Ref<MadlibBlock>& a_madlibs = nullptr);
  static MessageBox* NetworkRetryCancel(const Ref<LocalizationText>& a_message, Callback a_retry,
                                        Callback a_cancel = nullptr, const Ref<MadlibBlock>& a_madlibs = nullptr);
  static MessageBox* YesNo(const Ref<LocalizationText>& a_message, Callback a_yes, Callback a_no = nullptr,
                           const Ref<MadlibBlock>& a_madlibs = nullptr, const Ref<Texture>& a_icon = nullptr);
  static MessageBox* Close(const Ref<LocalizationText>& a_message, Callback a_close = nullptr,
                           const Ref<MadlibBlock>& a_madlibs = nullptr, const Ref<Texture>& a_icon = nullptr);
  static MessageBox* HelpClose(const Ref<LocalizationText>& a_message, Callback a_help, Callback a_close = nullptr,
                               const Ref<MadlibBlock>& a_madlibs = nullptr, const Ref<Texture>& a_icon = nullptr);
  static MessageBox* Custom(const Ref<LocalizationText>& a_message, const ButtonConfigs& a_buttons);
  static MessageBox* Custom(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs,
                            const Ref<Texture>& a_icon, const ButtonConfigs& a_buttons);
  // Shows a message without buttons; the default text says that the game is closing.
  static MessageBox* Quit(const Ref<LocalizationText>& a_message = nullptr);

  static int32_t TID();
  static MessageBox* Open();
  static void Close(MessageBox* a_box);

  void Initialize(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon,
                  const ButtonConfigs& a_buttons);
  void OnButtonClick() { Close(this); }
  // Prevents the close button and the back key from closing the box without an answer.
  virtual void KeepUntilAnswered() {}
  // For questions about something that cannot be undone. If the first answer has appeared where the player was tapping,
  // it ignores taps that are repeated after a second.
  void ProtectFirstAnswer();

  const Ref<Texture>& NetworkErrorIcon() const { return m_networkErrorIcon; }
  const Ref<Sprite>& YesIcon() const { return m_yesIcon; }
  const Ref<Sprite>& NoIcon() const { return m_noIcon; }
  const Ref<LocalizationText>& RetryText() const { return m_retryText; }
  const Ref<LocalizationText>& OkText() const { return m_okText; }
  const Ref<LocalizationText>& CancelText() const { return m_cancelText; }
  const Ref<LocalizationText>& HelpText() const { return m_helpText; }
  const Ref<LocalizationText>& CloseText() const { return m_closeText; }
  const Ref<LocalizationText>& QuitText() const { return m_quitText; }

 protected:
  Ref<Label> m_messageText;
  Ref<TexturePicture> m_image;
  std::vector<Ref<MessageBoxButton>> m_buttons;

 private:
  Ref<Texture> m_networkErrorIcon;
  Ref<Sprite> m_yesIcon;
  Ref<Sprite> m_noIcon;
  Ref<LocalizationText> m_retryText;
  Ref<LocalizationText> m_okText;
  Ref<LocalizationText> m_cancelText;
  Ref<LocalizationText> m_helpText;
  Ref<LocalizationText> m_closeText;
  Ref<LocalizationText> m_quitText;
};

}  // namespace qorv
