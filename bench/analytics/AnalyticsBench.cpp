#include <benchmark/benchmark.h>

#include "analytics/events/Analytics.h"
#include "analytics/events/BackupFile.h"
#include "analytics/events/Event.h"
#include "analytics/events/QorvAnalytics.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "analytics/notices/QorvPushNotificationManager.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/files/Files.h"
#include "services/login/LoginIDs.h"
#include "storage/BackupLines.h"

namespace qorv {
namespace {

// The events that the end of a large fight logs within one frame.
void Log1000Events(benchmark::State& a_state) {
  Content::SetFolder("content");
  LoginIDs::SetCID("C1");
  const GUID battle("00000000-0000-0000-0000-00000000000a");
  for (auto _ : a_state) {
    for (int32_t i = 0; i < 1000; ++i) QorvAnalytics::TroopUsed(battle, i, 2, 3, 4, 5, 6);
  }
}
BENCHMARK(Log1000Events)->Unit(benchmark::kMillisecond);

void LoadFullBackup(benchmark::State& a_state) {
  using Platform::Event;
  const std::string line =
      Event::FromString(R"(v4;1700000000000;TROOPUSED_V2;31;{"combat_id":"a","troop_id":7,"rank":2})",
                        Event::Source::BackupFile)
          ->ToString() +
      "\n";
  std::string text;
  while (text.size() + line.size() < BackupLines::MAX_FILE_SIZE) text += line;
  for (auto _ : a_state) {
    a_state.PauseTiming();
    Files::Replace(Platform::BackupFile::BackupFilePath(), text);
    a_state.ResumeTiming();
    benchmark::DoNotOptimize(Platform::BackupFile::Load());
  }
}
BENCHMARK(LoadFullBackup)->Unit(benchmark::kMillisecond);

// On a desktop this happens each time the window loses and regains the focus.
void LoseAndRegainFocus(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  CoreManager::Ensure<QorvPushNotificationDataManager>();
  QorvPushNotificationManager::Get().Register(false);
  FrameLoop::SetFocus(true);
  for (auto _ : a_state) {
    FrameLoop::SetFocus(false);
    FrameLoop::SetFocus(true);
  }
}
BENCHMARK(LoseAndRegainFocus)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
