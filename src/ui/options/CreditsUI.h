// Who made the game, in one long column that moves up by itself until a finger holds it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/screen/PointerEvents.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class ColumnLayout;
class Label;
class ScrollView;
class SizeHint;

class CreditEntry final : public Component {
  QORV_TYPE(CreditEntry, Component)
 public:
  CreditEntry();
  ~CreditEntry() override;
  void Init(const std::string& a_text);

 private:
  // Set in the tree.
  Ref<Label> m_text;
};

class CreditsUI final : public QorvBaseUI {
  QORV_TYPE(CreditsUI, QorvBaseUI)
 public:
  CreditsUI();
  ~CreditsUI() override;

  // Makes the lines, once. The layout must be done: the first line starts below the window.
  void Init();
  void OnClose() { BaseClose(true); }

  void Hold(bool a_isHeld) { m_dragging = a_isHeld; }  // by a finger

  void OnFrame() override;

 private:
  void FillLines();
  void AddLine(const std::string& a_text);

  // Set in the tree.
  int32_t m_creditEntryTID = 0;
  Ref<ColumnLayout> m_CreditEntryParent;
  float m_ScrollRate = 40;  // canvas units a second
  Ref<ScrollView> m_scrollRect;
  Ref<ScreenRect> m_contentMaskRect;
  Ref<SizeHint> m_topSpacerLE;
  Ref<SizeHint> m_bottomSpacerLE;

  Ref<ScreenRect> m_cachedTransform;
  bool m_initComplete = false;
  bool m_dragging = false;
};

// On the area that is dragged.
class CreditsDragger final : public Component, public PointerDownHandler, public PointerUpHandler {
  QORV_TYPE(CreditsDragger, Component)
 public:
  CreditsDragger();
  ~CreditsDragger() override;

  void OnPointerDown(PointerData& a_data) override;
  void OnPointerUp(PointerData& a_data) override;

 private:
  // Set in the tree.
  Ref<CreditsUI> m_parent;
};

}  // namespace qorv
