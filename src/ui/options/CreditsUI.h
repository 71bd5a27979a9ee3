// The credits: a column of names that scrolls by itself. Touching it stops the scrolling.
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
  // Set by the .tree file.
  Ref<Label> m_text;
};

class CreditsUI final : public QorvBaseUI {
  QORV_TYPE(CreditsUI, QorvBaseUI)
 public:
  CreditsUI();
  ~CreditsUI() override;

  // Creates the lines on the first call. The first line starts below the window.
  void Init();
  void OnClose() { BaseClose(true); }

  void Hold(bool a_isHeld) { m_dragging = a_isHeld; }  // stops the scrolling

  void OnFrame() override;

 private:
  void FillLines();
  void AddLine(const std::string& a_text);

  // Set by the .tree file.
  int32_t m_creditEntryTID = 0;
  Ref<ColumnLayout> m_CreditEntryParent;
  float m_ScrollRate = 40;  // canvas units per second
  Ref<ScrollView> m_scrollRect;
  Ref<ScreenRect> m_contentMaskRect;
  Ref<SizeHint> m_topSpacerLE;
  Ref<SizeHint> m_bottomSpacerLE;

  Ref<ScreenRect> m_cachedTransform;
  bool m_initComplete = false;
  bool m_dragging = false;
};

// For the area that can be touched to stop the scrolling.
class CreditsDragger final : public Component, public PointerDownHandler, public PointerUpHandler {
  QORV_TYPE(CreditsDragger, Component)
 public:
  CreditsDragger();
  ~CreditsDragger() override;

  void OnPointerDown(PointerData& a_data) override;
  void OnPointerUp(PointerData& a_data) override;

 private:
  // Set by the .tree file.
  Ref<CreditsUI> m_parent;
};

}  // namespace qorv
