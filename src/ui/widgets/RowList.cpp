/*
 * Shows a long list with only as many row objects as the view needs. Fill stores a count and a
 * callback; Update measures the grid, works out which indices are visible, moves other rows from
 * m_shown to m_idle, and reuses or clones rows for the indices that came into view. Enabling, size
 * changes and Scroll lead to Update as well. m_shown is sorted by index, and m_grid holds the last
 * measured arrangement, on which PositionRow and Scroll rely.
 */
#include "ui/widgets/RowList.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/routines/Routine.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Layout.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RowList) {
  type.Add("row", &Self::m_row);
  type.Add("nothing", &Self::m_nothing);
}

RowList::RowList() = default;
RowList::~RowList() = default;

void RowList::OnEnabled() {
  if (ScrollView* view = View()) view->onMoved.Add(this, &RowList::Moved);
  Update();
}

void RowList::OnDisabled() {
  if (ScrollView* view = View()) view->onMoved.Remove(this, &RowList::Moved);
  // Otherwise, an update cut off while it waits would leave this set, and OnRectChanged would
  // queue no more.
  m_isQueued = false;
}

// ScrollView reports when its content moves, but not when the first layout gives it its size.
void RowList::OnRectChanged() {
  if (m_isQueued || !Running()) return;
  m_isQueued = true;
  Start(UpdateLaterCR());
}

Routine RowList::UpdateLaterCR() {
  co_await EndOfFrame();
  m_isQueued = false;
  Update();
}

ScrollView* RowList::View() const {
  return Get<ScrollView>();
}

LayoutGroup* RowList::Group() const {
  const ScrollView* view = View();
  return view && view->Content() ? view->Content()->Owner().Get<LayoutGroup>() : nullptr;
}

void RowList::SetRow(Ref<SceneObject> a_row) {
  if (m_row == a_row) return;
  m_row = std::move(a_row);
  // The old rows, idle ones included, are clones of the previous template and cannot be reused.
  for (Shown& shown : m_shown) Destroy(shown.row.Get());
  for (const Ref<SceneObject>& row : m_idle) Destroy(row.Get());
  m_shown.clear();
  m_idle.clear();
  Update();
}

void RowList::Fill(size_t a_count, FillRow a_fill) {
  m_count = static_cast<int>(a_count);
  m_fill = std::move(a_fill);
  // In reverse, so that AcquireRow returns the same row for the same position.
  for (Shown& shown : std::views::reverse(m_shown)) ReleaseRow(shown);
  m_shown.clear();
  if (m_nothing) m_nothing->SetActive(m_count == 0);
  Update();
  // If the list became shorter, moves to its end immediately instead of letting the ScrollView spring back visibly.
  ScrollView* view = View();
  if (!view || !view->Content() || view->movement == ScrollMovement::Free) return;
  const Vector2 position = view->Position();
  const Vector2 inside(std::clamp(position.x, 0.0f, 1.0f), std::clamp(position.y, 0.0f, 1.0f));
  // If the content fits in the view, the position is set even when it is in range. Longer content
  // is only moved if its position is outside 0 to 1, such as 1.2, which becomes 1.
  const bool fits = m_grid.end <= (m_grid.along == Axis::Vertical ? view->View().Height() : view->View().Width());
  if (!fits && inside == position) return;
  view->SetPosition(inside);
  Update();
}

void RowList::Refresh() {
  // A copy, since m_fill may call back into the list and change m_shown during the loop.
  const std::vector<Shown> all = m_shown;
  for (const Shown& shown : all) {
    if (m_fill && shown.row) m_fill(*shown.row, shown.index);
  }
}

void RowList::Refresh(int a_index) {
  if (SceneObject* row = Row(a_index); row && m_fill) m_fill(*row, a_index);
}

SceneObject* RowList::Row(int a_index) const {
  const auto place = std::ranges::find(m_shown, a_index, &Shown::index);
  return place == m_shown.end() ? nullptr : place->row.Get();
}

int RowList::IndexOf(const SceneObject& a_part) const {
  const auto place = std::ranges::find_if(m_shown, [&](const Shown& a) { return a_part.IsInside(a.row.Get()); });
  return place == m_shown.end() ? -1 : place->index;
}

void RowList::ScrollTo(int a_index) {
  Scroll(a_index, false);
}
void RowList::CenterOn(int a_index) {
  Scroll(a_index, true);
}
void RowList::Scroll(int a_index, bool a_toCenter) {
  ScrollView* view = View();
  if (!view || !view->Content() || a_index < 0 || a_index >= m_count) return;
  Layout::Run();
  Update();
  const bool isUpright = m_grid.along == Axis::Vertical;
  const Vector2 size = view->View().Size();
  const Vector2 content = view->Content()->Size();
  const Vector2 hidden = content - size;
  const Vector2 position = view->Position();
  // `before` is the length of the content in front of the view. The row is fully visible while it is between `least`
  // and `start`.
  const float room = isUpright ? hidden.y : hidden.x;
  if (!(room > 0)) return;
  const float before = (isUpright ? 1 - position.y : position.x) * room;
  const Vector2 place = m_grid.PlaceOf(a_index);
  const float start = isUpright ? place.y : place.x;
  // With cells of 100, a view of 300 and a row starting at 500, least is 300. From before = 0, the
  // nearest position is 300; centred, it is 400.
  const float least = start + (isUpright ? m_grid.cell.y - size.y : m_grid.cell.x - size.x);
  // A row longer than the view has least above start, which std::clamp does not allow as bounds;
  // without centring, the view then goes to the row's end.
  const float nearest = std::clamp(before, least, std::max(least, start));
  const float wanted = std::clamp(a_toCenter ? (least + start) / 2 : nearest, 0.0f, room);
  if (wanted != before)
    view->SetPosition(isUpright ? Vector2(position.x, 1 - wanted / room) : Vector2(wanted / room, position.y));
  Update();
}

// --- Arrangement of rows ---

Vector2 RowList::SizeOfRow() const {
  const ScreenRect* rect = m_row ? m_row->Rect() : nullptr;
  if (!rect) return {1, 1};
  Vector2 size = rect->Size();
  if (const SizeHint* hint = m_row->Get<SizeHint>()) {
    if (const float width = std::max(hint->MinimumWidth(), hint->PreferredWidth()); width > 0) size.x = width;
    if (const float height = std::max(hint->MinimumHeight(), hint->PreferredHeight()); height > 0) size.y = height;
  }
  // Not 0, because Update divides by the cell size plus spacing.
  return {std::max(size.x, 1.0f), std::max(size.y, 1.0f)};
}

Vector2 RowList::Grid::PlaceOf(int a_index) const {
  const auto line = static_cast<float>(a_index / perLine);
  const auto within = static_cast<float>(a_index % perLine);
  return start +
         (along == Axis::Vertical ? Vector2(within * step.x, line * step.y) : Vector2(line * step.x, within * step.y));
}

RowList::Grid RowList::Measure() const {
  Grid grid;
  LayoutGroup* group = Group();
  const Vector2 room = View()->Content()->Size();
  const Insets padding = group ? group->Padding() : Insets();
  const Vector2 free(room.x - padding.left - padding.right, room.y - padding.top - padding.bottom);
  grid.start = {padding.left, padding.top};
  grid.cell = SizeOfRow();
  Vector2 spacing;
  if (const auto* cells = As<CellLayout>(group)) {
    const bool isFixed = cells->Fixed() != CellCount::Free;
    grid.along =
        (isFixed ? cells->Fixed() == CellCount::Rows : cells->ColumnsFirst()) ? Axis::Horizontal : Axis::Vertical;
    grid.cell = cells->CellSize();
    spacing = cells->Spacing();
    const bool isUpright = grid.along == Axis::Vertical;
    const float across = isUpright ? free.x : free.y;
    const float step = isUpright ? grid.cell.x + spacing.x : grid.cell.y + spacing.y;
    const float gap = isUpright ? spacing.x : spacing.y;
    constexpr float c_rounding = 0.001f;
    // The last cell needs no gap, hence the added one: 350 across with cells of 100 and gaps of 10
    // gives floor(360 / 110) = 3. The rounding allowance keeps an exact fit from losing a cell.
    grid.perLine = isFixed
                       ? std::max(cells->FixedCount(), 1)
                       : static_cast<int>(std::clamp(std::floor((across + gap + c_rounding) / step), 1.0f, 1000.0f));
    // In that example, 360 - 330 = 30 is left over, and a share of 0.5 moves the start by 15. A
    // single, shorter line is aligned by its own length, because m_count limits the cells counted.
    const float spare = across + gap - step * static_cast<float>(std::min(grid.perLine, std::max(m_count, 1)));
    (isUpright ? grid.start.x : grid.start.y) +=
        spare * ShareBefore(cells->Alignment(), isUpright ? Axis::Horizontal : Axis::Vertical);
  } else if (const auto* line = As<LineLayout>(group)) {
    grid.along = As<RowLayout>(group) ? Axis::Horizontal : Axis::Vertical;
    spacing = {line->Spacing(), line->Spacing()};
    if (grid.along == Axis::Vertical && line->DrivesWidth()) grid.cell.x = free.x;
    if (grid.along == Axis::Horizontal && line->DrivesHeight()) grid.cell.y = free.y;
  }
  grid.step = grid.cell + spacing;
  // Rounds up: 7 rows at 3 per line need (7 + 2) / 3 = 3 lines. The spacing after the last line is
  // taken off again below.
  const auto lines = static_cast<float>((m_count + grid.perLine - 1) / grid.perLine);
  grid.end = grid.along == Axis::Vertical
                 ? padding.top + padding.bottom + std::max(lines * grid.step.y - spacing.y, 0.0f)
                 : padding.left + padding.right + std::max(lines * grid.step.x - spacing.x, 0.0f);
  return grid;
}

// --- Creating and reusing rows ---

void RowList::Update() {
  ScrollView* view = View();
  // m_isUpdating ends nested calls, for example when m_fill calls ScrollTo.
  if (m_isUpdating || !Owner().Shown() || !view || !view->Content() || !m_row) return;
  m_isUpdating = true;
  SceneObject& content = view->Content()->Owner();
  // The group only supplies settings to Measure; while enabled, it would arrange the few existing
  // rows itself.
  if (LayoutGroup* group = Group()) group->SetEnabled(false);
  if (FitToContent* fitter = content.Get<FitToContent>()) fitter->SetEnabled(false);
  const Grid grid = Measure();
  if (grid != m_grid) {
    m_grid = grid;
    view->Content()->SetSize(grid.along, grid.end);
    for (const Shown& shown : m_shown) PositionRow(shown);
  }

  // The visible part of the content, measured from its upper left corner.
  const Rect area = view->Content()->Area();
  const Vector3 corner = content.PointToLocal(
      view->View().Owner().PointToWorld(Vector3(view->View().Area().x, view->View().Area().Max().y)));
  const bool isUpright = grid.along == Axis::Vertical;
  const float from =
      (isUpright ? area.Max().y - corner.y : corner.x - area.x) - (isUpright ? grid.start.y : grid.start.x);
  const float length = isUpright ? view->View().Height() : view->View().Width();
  const float step = isUpright ? grid.step.y : grid.step.x;
  // Clamped before the cast, as converting an out-of-range float to int is undefined. -1 means in
  // front of the first line, which makes `end` 0.
  const auto line = [&](float a_at) { return static_cast<int>(std::clamp(std::floor(a_at / step), -1.0f, 1e6f)); };
  const int first = std::clamp(line(from), 0, m_count) * grid.perLine;
  const int end = std::min((line(from + length) + 1) * grid.perLine, m_count);

  // Released before new rows are acquired, so that rows leaving at one end are reused at the
  // other.
  for (Shown& shown : m_shown) {
    if (shown.index < first || shown.index >= end) ReleaseRow(shown);
  }
  std::erase_if(m_shown, [](const Shown& a) { return !a.row; });
  for (int i = first; i < end; ++i) {
    if (Row(i)) continue;
    const Shown shown{i, AcquireRow()};
    // Keeps the order by index, and makes the row findable through Row and IndexOf while m_fill
    // runs.
    m_shown.insert(std::ranges::lower_bound(m_shown, i, {}, &Shown::index), shown);
    PositionRow(shown);
    shown.row->SetActive(true);
    if (m_fill) Guarded(this, "filling a row", [&] { m_fill(*shown.row, i); });
  }
  m_isUpdating = false;
}

void RowList::PositionRow(const Shown& a_shown) const {
  ScreenRect& rect = a_shown.row->MakeRect();
  const Vector2 at = m_grid.PlaceOf(a_shown.index);
  rect.SetAnchors({0, 1}, {0, 1});
  rect.SetSizeDelta(m_grid.cell);
  // The anchor is the upper left corner and y points up, hence the minus. A cell of 200 by 100 at
  // (0, 300) with its pivot in the centre goes to (100, -350).
  rect.SetAt({at.x + rect.Pivot().x * m_grid.cell.x, -at.y - (1 - rect.Pivot().y) * m_grid.cell.y});
}

Ref<SceneObject> RowList::AcquireRow() {
  while (!m_idle.empty()) {
    const Ref<SceneObject> row = m_idle.back();
    m_idle.pop_back();
    if (row) return row;
  }
  const Ref<SceneObject> row = SceneObject::Clone(*m_row, &View()->Content()->Owner());
  onMade.Raise(row.Get());
  return row;
}

void RowList::ReleaseRow(Shown& a_shown) {
  if (!a_shown.row) return;
  a_shown.row->SetActive(false);
  // The entry stays in m_shown with a null row; the callers remove it afterwards.
  m_idle.push_back(std::move(a_shown.row));
  a_shown.row = nullptr;
}

}  // namespace qorv
