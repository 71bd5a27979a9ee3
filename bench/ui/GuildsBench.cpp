/*
 * Measures the guild windows: member rows, guild cards, the chat and the token request picker.
 * GuildNamed and Say make up the guild and the messages, which the benchmarks hand directly to the
 * views. Each benchmark keeps a ScreenGame alive for its whole run and prepares its data before
 * the loop over a_state, so that the preparation is not timed. Frames pass only through explicit
 * calls of FrameLoop::Step, which therefore decide how much layout and update work a measurement
 * contains.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "assets/AssetCacher.h"
#include "bench/LongLists.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/base/MainUICanvas.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberEntry.h"
#include "ui/guild/TokenRequestPickerUI.h"

namespace qorv {
namespace {

constexpr int32_t c_rowTID = 7026012, c_cardTID = 7026010;

// The name also serves as the GuildID, so two guilds made with the same name have equal IDs.
Ref<QorvGuildInfo> GuildNamed(const std::string& a_name) {
  const auto guild = New<QorvGuildInfo>();
  guild->GuildID = guild->Name = a_name;
  guild->Description = "We attack after breakfast.";
  return guild;
}

// Updates the rows, as the open member list does once per minute, and runs the frame that lays them out.
void Update20MemberRows(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  const Ref<SceneObject> list(SceneObject::New("List", &MainUICanvas::Instance()->OffsetTransform()->Owner()));
  std::vector<Ref<GuildMemberEntry>> rows;
  std::vector<Ref<QorvGuildMemberInfo>> members;
  for (int32_t i = 0; i < 20; ++i) {
    rows.push_back(GuildMemberEntry::Make(c_rowTID, list));
    rows.back()->Owner().SetActive(true);
    const auto member = New<QorvGuildMemberInfo>();
    member->PlayerID = member->PlayerHandle = "player" + std::to_string(i);
    members.push_back(member);
  }
  const Ref<GuildInfo> guild = GuildNamed("Oaks");
  // Counts on across iterations, so no row gets the same place twice: the first iteration passes 1
  // to 20, the second 21 to 40. With a fixed place, every update after the first would pass the
  // values that the row already shows.
  int32_t place = 0;
  for (auto _ : a_state) {
    for (size_t i = 0; i < rows.size(); ++i) {
      rows[i]->UpdateView(members[i], false, ++place, guild, GuildMemberRole::MEMBER);
    }
    FrameLoop::Step(0.03f);
  }
}
BENCHMARK(Update20MemberRows)->Unit(benchmark::kMicrosecond);

// The work of the guild search in the frame in which the results arrive.
void Create10GuildCards(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  SceneObject& parent = MainUICanvas::Instance()->OffsetTransform()->Owner();
  const Ref<QorvGuildInfo> guild = GuildNamed("Oaks");
  for (auto _ : a_state) {
    const Ref<SceneObject> list(SceneObject::New("List", &parent));
    for (int32_t i = 0; i < 10; ++i) {
      AssetCacher::Get().InstantiateComponent<GuildInfoView>(c_cardTID, list.Get())->UpdateView(guild);
    }
    FrameLoop::Step(0.03f);
    // The timed part ends after the frame that follows the creation. The list is destroyed, and
    // one more frame run, with the timer stopped, so cards do not pile up under the canvas from
    // one iteration to the next.
    a_state.PauseTiming();
    DestroyNow(list.Get());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
}
BENCHMARK(Create10GuildCards)->Unit(benchmark::kMillisecond);

// The rows are created when the member list of a guild is opened for the first time.
void Create30MemberRows(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  SceneObject& parent = MainUICanvas::Instance()->OffsetTransform()->Owner();
  for (auto _ : a_state) {
    const Ref<SceneObject> list(SceneObject::New("List", &parent));
    // No frame runs before the timer stops, so this measures creating the rows, without a frame
    // that lays them out.
    for (int32_t i = 0; i < 30; ++i) GuildMemberEntry::Make(c_rowTID, list);
    a_state.PauseTiming();
    DestroyNow(list.Get());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
}
BENCHMARK(Create30MemberRows)->Unit(benchmark::kMillisecond);

GuildChatView::Messages Say(int32_t a_count) {
  // Lives as long as the process and is shared by all calls, so each message is one second later
  // than the one before, even across benchmarks. If Say(2000) comes first, it covers seconds 1 to
  // 2000 and the next Say(10) continues with 2001 to 2010.
  static int32_t s_said = 0;
  GuildChatView::Messages messages;
  for (int32_t i = 0; i < a_count; ++i) {
    const auto message = New<Chat::Message>();
    message->Text = "Who watches the north gate tonight?";
    message->ChannelName = "Guild1";
    message->AuthorID = "somebody";
    message->CreateTime = DateTime(2026, 12, 24) + TimeSpan::FromSeconds(++s_said);
    messages.push_back(message);
  }
  return messages;
}

// Adds new messages to an open chat that already shows 2000, and runs the next frame.
void AddTenMessagesToGuildChatOf2000(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  QorvGuildManager::Instance()->UpdatePlayerGuildInfo(GuildNamed("Oaks"), nullptr);
  const Ref<GuildChatView> hub(MainUICanvas::Instance()->LoadAndInstantiateTID<GuildChatView>(7026001));
  hub->OnGuildChannelPolled(Say(2000));
  // Lets the chat work through the first 2000 messages for 60 frames, or 1.8 seconds of game time,
  // before the timing starts.
  for (int32_t i = 0; i < 60; ++i) FrameLoop::Step(0.03f);
  for (auto _ : a_state) {
    hub->OnGuildChannelPolled(Say(10));
    FrameLoop::Step(0.03f);
  }
}
// The chat receives ten more messages in each iteration. The fixed count limits this to 500 on top
// of the 2000, so the result does not depend on how many iterations the library would choose.
BENCHMARK(AddTenMessagesToGuildChatOf2000)->Unit(benchmark::kMillisecond)->Iterations(50);

// The first response contains the whole history of the guild.
void ScrollGuildChatOf5000Messages(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  QorvGuildManager::Instance()->UpdatePlayerGuildInfo(GuildNamed("Oaks"), nullptr);
  MeasureList(a_state, [] {
    auto* hub = MainUICanvas::Instance()->LoadAndInstantiateTID<GuildChatView>(7026001);
    hub->OnGuildChannelPolled(Say(c_heavyMessages));
    return &hub->Owner();
  });
}
BENCHMARK(ScrollGuildChatOf5000Messages)->Iterations(10)->Unit(benchmark::kMillisecond);

// Reports the longest frame while TokenRequestPickerUI adds the player's units.
void OpenPickerWith100Units(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  // A reference, so the copies go into the player's own list. They are made from the first unit,
  // so the list must already contain at least one.
  std::vector<Ref<CitizenData>>& units = PlayerData::Current()->Town->AllCitizens;
  while (units.size() < 100) units.push_back(New<CitizenData>(*units.front()));
  double longest = 0;
  for (auto _ : a_state) {
    const Ref<TokenRequestPickerUI> picker(
        MainUICanvas::Instance()->LoadAndInstantiateTID<TokenRequestPickerUI>(7026004));
    for (int32_t i = 0; i < 110; ++i) {
      const auto begin = std::chrono::steady_clock::now();
      FrameLoop::Step(0.03f);
      const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begin;
      // Skips frames 0 to 2, which directly follow the loading of the picker, and keeps the
      // maximum of the other 107.
      if (i > 2) longest = std::max(longest, took.count());
    }
    DestroyNow(&picker->Owner());
  }
  // The maximum over all iterations, not an average. The time that the library reports also
  // includes loading the picker, all 110 frames and destroying it.
  a_state.counters["longest frame in ms"] = longest;
}
BENCHMARK(OpenPickerWith100Units)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace qorv
