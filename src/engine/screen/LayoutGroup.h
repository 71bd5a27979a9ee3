// Places the children of its object next to each other. Children that are hidden, have no rectangle, or ignore the
// layout take no part. A child's anchors are moved to the top left corner of the group.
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

// Of the free room, what lies before the content: 0, a half or all of it. From the left, or from the top.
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
  SizeNeed MeasureWidth() final { return m_along[0].need; }
  SizeNeed MeasureHeight() final { return m_along[1].need; }

 protected:
  // A child that takes part, and what it wants; where the group does not drive the axis that is the size it has.
  struct Item {
    ScreenRect* rect = nullptr;
    SizeNeed needs[2];

    const SizeNeed& Need(Axis a_axis) const { return needs[static_cast<int>(a_axis)]; }
  };

  LayoutGroup() = default;
  void OnResized(bool a_width, bool a_height) override;
  void OnFieldWritten() override { MarkArrangement(); }
  // A setting changed: everything is placed anew.
  void MarkArrangement();

  virtual bool Drives(Axis a_axis) const = 0;
  // From the items' needs to that of the group, padding included.
  virtual SizeNeed NeedOfItems(Axis a_axis) const = 0;
  // Puts each item; the group has its final size along the axis.
  virtual void Arrange(Axis a_axis) = 0;

  float SizeAlong(Axis a_axis) const { return a_axis == Axis::Horizontal ? Place().Width() : Place().Height(); }
  // So far from the left or from the top edge of the group.
  static void Put(const Item& a_item, Axis a_axis, float a_start, float a_size);

  std::vector<Item> m_items;

 private:
  friend class Layout;
  friend class ScreenRect;
  friend class SizeHint;

  struct Along {
    SizeNeed need;
    bool allChanged = true;  // every item is asked again
    bool needsChanged = true;
    bool placesChanged = true;
  };

  // Children came, went, moved or changed their part in the layout.
  void ItemsChanged();
  void ListChild(ScreenRect& a_child);
  void ChildWasResized(ScreenRect& a_child, bool a_width, bool a_height);

  void CollectItems();
  void UpdateNeed(Item& a_item, Axis a_axis);
  void UpdateNeeds(Axis a_axis);
  void UpdatePlaces(Axis a_axis);

  Insets m_padding;
  Align m_alignment = Align::UpperLeft;
  Along m_along[2];
  std::vector<ScreenRect*> m_changed;  // children with something to do for the layout
  bool m_itemsChanged = true;
};

// In a row or in a column. Where the group drives an axis, children get at least their minimum; what is left fills them
// up to what they prefer, all by the same share, and the rest goes by their flexible shares. Elsewhere they keep their
// size. One that turns runs the other way on a display held upright.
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
  SizeNeed NeedOfItems(Axis a_axis) const override;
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
