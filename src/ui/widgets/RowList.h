// The rows of a list, or the cells of a grid, for records of any kind. It stands beside a ScrollView. How rows lie is
// said by the ColumnLayout, RowLayout or CellLayout of the view's content, as if they were its children; but only those
// in view exist, and each is used again for other records.
//
//   {"use": "@Stock/List", "name": "Mails", "set": {"#/RowList.row": "@Stock/Row"}}
//
//   m_list->onMade.Add(this, &MailboxUI::RowMade);    // once for each row: subscribe to its buttons
//   m_list->Fill(m_mails.size(), [this](SceneObject& a_row, int a_index) { Show(*m_mails[a_index], a_row); });
//   Open(*m_mails[m_list->IndexOf(*button)]);
//
// Rows that grow with their texts need CullToRect.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/events/Event.h"

namespace qorv {

class LayoutGroup;
class Routine;
class ScrollView;

class RowList final : public Component {
  QORV_TYPE(RowList, Component)
 public:
  RowList();
  ~RowList() override;

  // A new row, before it is filled for the first time.
  Event<SceneObject*> onMade;

  // Called whenever a row comes into view, also long after Fill.
  using FillRow = std::function<void(SceneObject& a_row, int a_index)>;

  // Other records. The list stays where it was, as far as they reach; a finger on a row loses it.
  void Fill(size_t a_count, FillRow a_fill);
  // The same records with other values.
  void Refresh();
  void Refresh(int a_index);

  int Count() const { return m_count; }
  // None when it is out of view.
  SceneObject* Row(int a_index) const;
  // Of the row that holds the object, -1 when none does.
  int IndexOf(const SceneObject& a_part) const;
  // No further than it takes to see the whole row.
  void ScrollTo(int a_index);
  // The row into the middle, as far as the list reaches.
  void CenterOn(int a_index);

  // A tree; the rows that there are go.
  void SetRow(Ref<SceneObject> a_row);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectChanged() override;

 private:
  struct Shown {
    int index;
    Ref<SceneObject> row;
  };
  // Where rows lie, from the upper left corner of the content.
  struct Grid {
    Axis along = Axis::Vertical;  // the list goes on that way
    int perLine = 1;
    Vector2 start;
    Vector2 cell;
    Vector2 step;
    float end = 0;  // after the last line

    Vector2 PlaceOf(int a_index) const;
    bool operator==(const Grid&) const = default;
  };

  ScrollView* View() const;
  LayoutGroup* Group() const;
  Vector2 SizeOfRow() const;
  Grid Measure() const;
  void Moved(Vector2) { Update(); }
  void Update();
  void Scroll(int a_index, bool a_toCenter);
  void Put(const Shown& a_shown) const;
  Ref<SceneObject> Take();
  void Drop(Shown& a_shown);
  Routine UpdateLaterCR();

  Ref<SceneObject> m_row;      // the tree that each is made from
  Ref<SceneObject> m_nothing;  // shown while there are no records
  int m_count = 0;
  FillRow m_fill;
  Grid m_grid;
  std::vector<Shown> m_shown;  // by their index
  std::vector<Ref<SceneObject>> m_idle;
  bool m_isUpdating = false;
  bool m_isQueued = false;
};

}  // namespace qorv
