// The message box used by most of the game: a title, a message and up to three buttons (green, alternative, red),
// optionally with a price on the green button, a value, and inline content from other templates.
//
//   QorvPlatformMessageBox* box = QorvPlatformMessageBox::QorvYesNo(title, question, [] { Leave(); });
//   if (box) box->SetStyle(QorvPlatformMessageBox::MessageBoxStyle::Yellow);
//
// While it is open, it has the input focus. The back key closes it if it has a close button or AllowBackButton is set.
#pragma once

#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/routines/Routine.h"
#include "engine/view/Color32.h"
#include "ui/base/boxes/MessageBox.h"

namespace qorv {

class LocalizedText;
class OverlayResourceBars;
class ResourceData;
class ScrollView;

class QorvPlatformMessageBox final : public MessageBox, public IQorvUIFocus {
  QORV_TYPE(QorvPlatformMessageBox, MessageBox)
 public:
  enum class MessageBoxStyle : int32_t { Empty, Green, Yellow };

  QorvPlatformMessageBox();
  ~QorvPlatformMessageBox() override;

  // If a_message is null, QorvYesNo, GreenRed and ConfirmCancel show an empty message; the others return null.
  static QorvPlatformMessageBox* QorvOK(const Ref<LocalizationText>& a_title, const Ref<LocalizationText>& a_message,
                                        Callback a_okCallback = nullptr,
                                        const Ref<MadlibBlock>& a_titleMadlibs = nullptr,
                                        const Ref<MadlibBlock>& a_messageMadlibs = nullptr);
  // The back key closes this variant.
  static QorvPlatformMessageBox* QorvOK(const Ref<LocalizationText>& a_message, Callback a_okCallback = nullptr,
                                        const Ref<MadlibBlock>& a_messageMadlibs = nullptr);
  static QorvPlatformMessageBox* QorvYesNo(const Ref<LocalizationText>& a_title, const Ref<LocalizationText>& a_message,
                                           Callback a_yesCallback, Callback a_noCallback = nullptr,
                                           const Ref<MadlibBlock>& a_titleMadlibs = nullptr,
                                           const Ref<MadlibBlock>& a_messageMadlibs = nullptr,
                                           const Ref<Texture>& a_icon = nullptr, bool a_enableCloseButton = true);
  static QorvPlatformMessageBox* GreenRed(const Ref<LocalizationText>& a_title, const Ref<LocalizationText>& a_message,
                                          const Ref<LocalizationText>& a_greenText,
                                          const Ref<LocalizationText>& a_redText, Callback a_greenCallback,
                                          Callback a_redCallback = nullptr,
                                          const Ref<MadlibBlock>& a_titleMadlibs = nullptr,
                                          const Ref<MadlibBlock>& a_messageMadlibs = nullptr,
                                          const Ref<Texture>& a_icon = nullptr, bool a_enableCloseButton = true);
  static QorvPlatformMessageBox* ConfirmCancel(const Ref<LocalizationText>& a_title,
                                               const Ref<LocalizationText>& a_message, Callback a_confirmCallback,
                                               const Ref<MadlibBlock>& a_titleMadlibs = nullptr,
                                               const Ref<MadlibBlock>& a_messageMadlibs = nullptr,
                                               Callback a_cancelCallback = nullptr,
                                               const Ref<Texture>& a_icon = nullptr);
  static QorvPlatformMessageBox* SingleButtonDialog(const Ref<LocalizationText>& a_title,
                                                    const Ref<LocalizationText>& a_message,
                                                    const Ref<LocalizationText>& a_buttonText,
                                                    Callback a_callback = nullptr,
                                                    const Ref<MadlibBlock>& a_titleMadlibs = nullptr,
                                                    const Ref<MadlibBlock>& a_messageMadlibs = nullptr);
  // Has no buttons; the caller must close it.
  static QorvPlatformMessageBox* QorvInfo(const Ref<LocalizationText>& a_message);
  static QorvPlatformMessageBox* QorvOKorAlt(const Ref<LocalizationText>& a_message,
                                             const Ref<LocalizationText>& a_altText, Callback a_okCallback,
                                             Callback a_altCallback,
                                             const Ref<MadlibBlock>& a_messageMadlibs = nullptr);
  // Shows a message from the server operators.
  static QorvPlatformMessageBox* QorvOpsMessage(const Ref<LocalizationText>& a_title, const std::string& a_opsMessage);
  static QorvPlatformMessageBox* QorvWaitingForInternet();

  // Installs or removes these boxes as the MessageBoxPort of the lower layers. Installed while a MainUICanvas exists.
  static void InstallPort(bool a_install);

  // Modify an open box. They return the box itself for chaining, except for AddInlinePrefab, which returns the new
  // object.
  QorvPlatformMessageBox* SetStyle(MessageBoxStyle a_style);
  SceneObject* AddInlinePrefab(int32_t a_tid);
  template <class T>
  T* AddInlinePrefab(int32_t a_tid) {
    SceneObject* object = AddInlinePrefab(a_tid);
    return object ? object->Get<T>() : nullptr;
  }
  QorvPlatformMessageBox* ShowGoldFX();
  QorvPlatformMessageBox* SetButtonsEnabled(bool a_enabled);
  QorvPlatformMessageBox* SetGreenButtonCurrency(const ResourceData& a_cost);
  QorvPlatformMessageBox* SetSellCurrency(const ResourceData& a_value);
  QorvPlatformMessageBox* SetSellCurrency(int32_t a_amount, const Ref<Sprite>& a_icon);
  QorvPlatformMessageBox* SetSellCurrency(int32_t a_amount, int32_t a_iconTID);
  QorvPlatformMessageBox* SetEloChange(int32_t a_change);
  QorvPlatformMessageBox* DontResetResourcesOnClose();

  void InitMessageBox(const Ref<LocalizationText>& a_title, const Ref<LocalizationText>& a_message,
                      const Ref<MadlibBlock>& a_titleMadlibs, const Ref<MadlibBlock>& a_messageMadlibs,
                      const Ref<Texture>& a_icon, bool a_enableCloseButton, const ButtonConfigs& a_buttons);
  void CloseUI(bool a_force) override;
  void ForceCloseUI();

  bool CloseButtonEnabled() const;
  void SetCloseButtonEnabled(bool a_enabled);
  bool AllowBackButton() const { return m_allowBackButton; }
  void SetAllowBackButton(bool a_allow) { m_allowBackButton = a_allow; }
  // Keeps the box open when all other screens are closed, such as on a reload, because a caller waits for the answer.
  // It is also drawn above screens that open later.
  void SetStaysUntilAnswered(bool a_stays);
  void KeepUntilAnswered() override;
  // Called when the box is closed by its close button or the back key. Null: no callback.
  void SetCloseAnswer(Callback a_answer) { m_closeAnswer = std::move(a_answer); }
  int32_t WaitingForInternetTID() const { return m_waitingForInternetTID; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  static QorvPlatformMessageBox* OpenBox();
  void HideExtras();
  void ShowRow(const Ref<SceneObject>& a_row, const Ref<LocalizedText>& a_text, int32_t a_amount);
  void ShowResourceBars();
  void ClearInlinePrefabs();
  Routine UpdateScrollRectCR();

  Ref<LocalizedText> m_titleLT;
  Ref<SceneObject> m_closeButton;
  Ref<ScrollView> m_scrollRect;
  float m_maxHeight = 500;
  Ref<LocalizationText> m_yesText;
  Ref<LocalizationText> m_noText;
  Ref<LocalizationText> m_confirmText;
  Ref<LocalizationText> m_GenericText;
  Ref<OverlayResourceBars> m_overlayResourceBars;

  Ref<SceneObject> m_currencyGO;  // the price on the green button
  Ref<Picture> m_currencyIcon;
  Ref<LocalizedText> m_currencyText;
  Ref<SceneObject> m_sellCurrencyGO;  // the value of something, such as an item to sell
  Ref<Picture> m_sellCurrencyIcon;
  Ref<LocalizedText> m_sellCurrencyText;
  Ref<LocalizationText> m_sellCurrencyCaption;  // the template's caption, while SetEloChange replaces it

  Ref<Picture> m_BGImage;
  Ref<Sprite> m_GreenBG;
  Color32 m_GreenBGTitleTextColor{255, 255, 255};
  Color32 m_GreenBGTextColor{255, 255, 255};
  Ref<Sprite> m_YellowBG;
  Color32 m_YellowBGTitleTextColor{255, 255, 255};
  Color32 m_YellowBGTextColor{255, 255, 255};
  Ref<SceneObject> m_UpperGradient;
  Ref<SceneObject> m_LowerGradient;
  Ref<SceneObject> m_goldFX;
  Ref<SceneObject> m_prefabParent;
  int32_t m_waitingForInternetTID = 0;

  bool m_initOccurred = false;
  bool m_allowBackButton = false;
  bool m_staysUntilAnswered = false;
  Callback m_closeAnswer;
};

QORV_ENUM(QorvPlatformMessageBox::MessageBoxStyle)

}  // namespace qorv
