#include "bench/LongLists.h"

#include <algorithm>
#include <ctime>
#include <vector>

#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenDrawing.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"

namespace qorv {

namespace {

// Other programs slow down single frames, so each frame counts with its fastest run.
class FastestRuns {
 public:
  template <class Function>
  void Measure(size_t a_frame, Function a_function) {
    const double begin = Milliseconds();
    a_function();
    const double passed = Milliseconds() - begin;
    if (a_frame == m_fastest.size()) {
      m_fastest.push_back(passed);
    } else {
      m_fastest[a_frame] = std::min(m_fastest[a_frame], passed);
    }
  }
  double Longest() const { return *std::ranges::max_element(m_fastest); }

 private:
  static double Milliseconds() {  // CPU time of this thread
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
  }

  std::vector<double> m_fastest;
};

void RunFrame() {
  FrameLoop::Step(1 / 60.0f);
  benchmark::DoNotOptimize(ScreenDrawing::All().size());  // only a window would create it
}

ScrollView* LongestList(const SceneObject& a_screen) {
  ScrollView* longest = nullptr;
  for (ScrollView* view : a_screen.GetAllInChildren<ScrollView>()) {
    if (!view->Content()) continue;
    if (!longest || view->Content()->Height() > longest->Content()->Height()) longest = view;
  }
  return longest;
}

}  // namespace

void MeasureList(benchmark::State& a_state, const std::function<SceneObject*()>& a_open) {
  constexpr size_t c_fill = 300, c_scroll = 100, c_idle = 60;
  FastestRuns open, fill, scroll, idle, close;
  double first = 0;
  for (auto _ : a_state) {
    Ref<SceneObject> screen;
    open.Measure(0, [&] {
      screen = a_open();
      RunFrame();
    });
    if (first == 0) first = open.Longest();
    for (size_t i = 0; i < c_fill; ++i) fill.Measure(i, RunFrame);
    ScrollView* list = screen ? LongestList(*screen) : nullptr;
    if (!list || list->Content()->Height() < 2 * list->View().Height()) {
      a_state.SkipWithError("The screen has no long list.");
      break;
    }
    for (size_t i = 0; i < c_scroll; ++i) {
      list->SetPositionY(1 - static_cast<float>(i) / (c_scroll - 1));
      scroll.Measure(i, RunFrame);
    }
    for (size_t i = 0; i < c_idle; ++i) idle.Measure(i, RunFrame);
    close.Measure(0, [&] {
      DestroyNow(screen);
      RunFrame();
    });
  }
  a_state.counters["first open"] = first;
  a_state.counters["open"] = open.Longest();
  a_state.counters["fill"] = fill.Longest();
  a_state.counters["scroll"] = scroll.Longest();
  a_state.counters["idle"] = idle.Longest();
  a_state.counters["close"] = close.Longest();
}

}  // namespace qorv
