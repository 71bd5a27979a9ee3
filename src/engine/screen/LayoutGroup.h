// Base class of components that arrange the children of their object. Children that are hidden, have no rectangle or
// ignore the layout are skipped. The anchors of the arranged children are set to the upper left corner of the group.
#pragma once

#include <vector>

#include "engine/screen/ScreenPart.h"

namespace qorv {

enum class Align {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};
QORV_ENUM(Align)

// Returns the share of the free space that is left of or above the content: 0, 0.5 or 1.
float ShareBefore(Align a_align, Axis a_axis);

struct Insets {
  QORV_STRUCT(Insets)
  float left = 0;
  float right = 0;
  float top = 0;
  float bottom = 0;

  float Before(Axis a_axis) const { return a_axis == Axis::Horizontal ? left : top; }
  float Along(Axis a_axis) const { return a_axis == Axis::Horizontal ? left + right : top + bottom; }
  bool operator==(const Insets&) const = default;
};

class LayoutGroup : public ScreenPart {
  QORV_TYPE(LayoutGroup, ScreenPart)
 public:
  const Insets& Padding() const { return m_padding; }
  void SetPadding(const Insets& a_padding);
  Align Alignment() const { return m_alignment; }
  void SetAlignment(Align a_alignment);

  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;
  RequiredSize MeasureWidth() final { return m_along[0].required; }
  RequiredSize MeasureHeight() final { return m_along[1].required; }

 protected:
  // A child that is arranged, and its required size. If the group does not control the size along an axis, that is the
  // child's current size.
  struct Item {
    ScreenRect* rect = nullptr;
    RequiredSize required[2];

    const RequiredSize& Required(Axis a_axis) const { return required[static_cast<int>(a_axis)]; }
  };

  LayoutGroup() = default;
  void OnResized(bool a_width, bool a_height) override;
  void OnFieldWritten() override { MarkArrangement(); }
  // Must be called when a setting has changed. All children are arranged again.
  void MarkArrangement();

  virtual bool Drives(Axis a_axis) const = 0;
  // Calculates the required size of the group, including padding, from that of its items.
  virtual RequiredSize MeasureItems(Axis a_axis) const = 0;
  // Positions the items along an axis. The size of the group along this axis is final.
  virtual void Arrange(Axis a_axis) = 0;

  float SizeAlong(Axis a_axis) const { return a_axis == Axis::Horizontal ? Place().Width() : Place().Height(); }
  // a_start is the distance from the left or the upper edge of the group.
  static void Put(const Item& a_item, Axis a_axis, float a_start, float a_size);

  std::vector<Item> m_items;

 private:
  friend class Layout;
  friend class ScreenRect;
  friend class SizeHint;
  friend class UprightRect;

  struct Along {
    RequiredSize required;
    bool allChanged = true;  // measure all items again
    bool sizesChanged = true;
    bool placesChanged = true;
  };

  // Must be called when children were added, removed, reordered, shown or hidden.
  void ItemsChanged();
  void ListChild(ScreenRect& a_child);
  void ChildWasResized(ScreenRect& a_child, bool a_width, bool a_height);

  void CollectItems();
  void UpdateItem(Item& a_item, Axis a_axis);
  void UpdateItems(Axis a_axis);
  void UpdatePlaces(Axis a_axis);

  Insets m_padding;
  Align m_alignment = Align::UpperLeft;
  Along m_along[2];
  std::vector<ScreenRect*> m_changed;  // children with pending layout changes
  bool m_itemsChanged = true;
};

// Arranges the children in a row or a column. Along an axis that the group controls, children get at least their
// minimum size. Remaining space first enlarges them evenly up to their preferred size, then is distributed according to
// their flexible shares. Along other axes, children keep their size. With `turns`, the direction changes on a display
// in portrait orientation.
class LineLayout : public LayoutGroup {
  QORV_TYPE(LineLayout, LayoutGroup)
 public:
  float Spacing() const { return m_spacing; }
  void SetSpacing(float a_spacing);
  bool DrivesWidth() const { return m_drivesWidth; }
  void SetDrivesWidth(bool a_drives);
  bool DrivesHeight() const { return m_drivesHeight; }
  void SetDrivesHeight(bool a_drives);

 protected:
  explicit LineLayout(Axis a_direction) : m_direction(a_direction) {}
  void OnResized(bool a_width, bool a_height) override;
  bool Drives(Axis a_axis) const override { return a_axis == Axis::Horizontal ? m_drivesWidth : m_drivesHeight; }
  RequiredSize MeasureItems(Axis a_axis) const override;
  void Arrange(Axis a_axis) override;

 private:
  void ArrangeAlong(Axis a_axis);
  void ArrangeAcross(Axis a_axis);
  float Gaps() const;
  Axis Direction() const;

  const Axis m_direction;
  bool m_turns = false;
  float m_spacing = 0;
  bool m_drivesWidth = true;
  bool m_drivesHeight = true;
};

class RowLayout final : public LineLayout {
  QORV_TYPE(RowLayout, LineLayout)
 public:
  RowLayout() : LineLayout(Axis::Horizontal) {}
};

class ColumnLayout final : public LineLayout {
  QORV_TYPE(ColumnLayout, LineLayout)
 public:
  ColumnLayout() : LineLayout(Axis::Vertical) {}
};

}  // namespace qorv
