// A progress bar with a text such as "5 / 10". It has different colours when it is full, and when the maximum level is
// reached.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Label;
class QVImage;
class Shadow;

class QorvProgressBar final : public Component {
  QORV_TYPE(QorvProgressBar, Component)
 public:
  QorvProgressBar();
  ~QorvProgressBar() override;

  void UpdateProgressBar(int32_t a_current, int32_t a_total, bool a_animate);
  void IncrementProgressBarBy(int32_t a_amount, bool a_animate);
  void UpdateProgressBarEmpty();
  void CopyProgressBar(const QorvProgressBar& a_other);

  float fillAmount() const;
  bool isFull() const { return fillAmount() >= 1; }
  void SetMaxxedOut(bool a_isMaxxedOut);
  int32_t current() const { return m_current; }
  int32_t total() const { return m_total; }

  void OnStarted() override;

 private:
  void UpdateProgressBarFill(float a_fill);

  static constexpr Color c_preset{20 / 255.0f, 186 / 255.0f, 52 / 255.0f, 1};

  // Set by the .tree file.
  bool m_showPulseWhenFull = false;
  bool m_controlTextOutlineColor = false;
  Color m_normalColor = c_preset;
  Color m_fullColor = c_preset;
  Color m_maxColor = c_preset;
  Color m_normalTextOutlineColor = c_preset;
  Color m_fullTextOutlineColor = c_preset;
  Color m_maxTextOutlineColor = c_preset;
  Ref<QVImage> m_bar;
  Ref<QVImage> m_pulseGO;
  Ref<Label> m_text;
  Ref<Shadow> m_textOutline;
  Ref<Animator> m_animator;

  bool m_valueRecieved = false;
  bool m_maxxedOut = false;
  int32_t m_current = 0;
  int32_t m_total = 0;
};

}  // namespace qorv
