// A popup that explains a row of UnitDetailsUI: what the value means, and how much of it comes from crystals. Only one
// is open at a time; a touch anywhere closes it.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class LocalizedText;
class MadlibBlock;
class QVImage;
struct StatInfo;

class UnitStatDetailsUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(UnitStatDetailsUI, Component)
 public:
  UnitStatDetailsUI();
  ~UnitStatDetailsUI() override;

  // If this value is already explained by an open popup, the new popup destroys itself.
  void Init(const StatInfo& a_statInfo, Enums::StatBlockSource a_source, const Ref<MadlibBlock>& a_tooltipMadlibs,
            FixedValue a_baseValue, FixedValue a_crystalModValue);
  void ForceClose();
  void CloseUI(bool /*a_force*/) override { ForceClose(); }

  // Called by name from .tree and .graph files.
  void Animator_OnExpandComplete();
  void Animator_OnCloseComplete();

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void ShowBonus(FixedValue a_baseValue, FixedValue a_crystalModValue);

  static Ref<UnitStatDetailsUI> m_current;

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<SceneObject> m_bonusBlock;
  Ref<LocalizedText> m_baseValueText;
  Ref<LocalizedText> m_crystalModValueText;
  Ref<QVImage> m_icon;
  Ref<LocalizedText> m_labelText;
  Ref<LocalizedText> m_descriptionText;

  const StatInfo* m_statInfo = nullptr;
  bool m_allowClose = false;
  bool m_closing = false;
  bool m_isModded = false;
  Enums::StatBlockSource Source = Enums::StatBlockSource::Unit;
};

}  // namespace qorv
