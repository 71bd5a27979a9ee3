// A list or grid that creates rows only for the visible records and reuses them while scrolling. It requires a
// ScrollView on the same object. Rows are arranged as the ColumnLayout, RowLayout or CellLayout of the view's content
// would arrange its children.
//
//   {"use": "@Stock/List", "name": "Mails", "set": {"#/RowList.row": "@Stock/Row"}}
//
//   m_list->onMade.Add(this, &MailboxUI::OnRowCreated);    // called once per row: subscribe to its buttons
//   m_list->Fill(m_mails.size(), [this](SceneObject& a_row, int a_index) { Show(*m_mails[a_index], a_row); });
//   Open(*m_mails[m_list->IndexOf(*button)]);
//
// All rows have the same size. For rows that grow with their texts, use CullToRect.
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

  // Raised for each new row, before it is filled for the first time.
  Event<SceneObject*> onMade;

  // Fills in a row. Called each time a record comes into view, also long after Fill.
  using FillRow = std::function<void(SceneObject& a_row, int a_index)>;

  // Replaces the records. Keeps the scroll position as far as the new length allows. A tap that began before this call
  // is ignored.
  void Fill(size_t a_count, FillRow a_fill);
  // Fills in the visible rows again, after values of the same records have changed.
  void Refresh();
  void Refresh(int a_index);

  int Count() const { return m_count; }
  // Null if the record is not in view.
  SceneObject* Row(int a_index) const;
  // Returns the record index of the row that contains a_part, or -1.
  int IndexOf(const SceneObject& a_part) const;
  // Scrolls just far enough to show the whole row.
  void ScrollTo(int a_index);
  // Scrolls the row to the middle of the view, as far as the list allows.
  void CenterOn(int a_index);

  // Sets the template of the rows. Existing rows are destroyed.
  void SetRow(Ref<SceneObject> a_row);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectChanged() override;

 private:
  struct Shown {
    int index;
    Ref<SceneObject> row;
  };
  // The arrangement of the rows, measured from the upper left corner of the content.
  struct Grid {
    Axis along = Axis::Vertical;  // scroll direction
    int perLine = 1;
    Vector2 start;
    Vector2 cell;
    Vector2 step;
    float end = 0;  // length of the content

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
  void PositionRow(const Shown& a_shown) const;
  Ref<SceneObject> AcquireRow();
  void ReleaseRow(Shown& a_shown);
  Routine UpdateLaterCR();

  Ref<SceneObject> m_row;      // template of the rows
  Ref<SceneObject> m_nothing;  // shown while there are no records
  int m_count = 0;
  FillRow m_fill;
  Grid m_grid;
  std::vector<Shown> m_shown;  // sorted by index
  std::vector<Ref<SceneObject>> m_idle;
  bool m_isUpdating = false;
  bool m_isQueued = false;
};

}  // namespace qorv
