#include <benchmark/benchmark.h>

#include "assets/AssetCacher.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "screens/ScreenGame.h"
#include "services/guild/QorvGuildManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberEntry.h"

namespace qorv {
namespace {

constexpr int32_t c_rowTID = 7026012, c_cardTID = 7026010;

Ref<QorvGuildInfo> GuildNamed(const std::string& a_name) {
  const auto guild = New<QorvGuildInfo>();
  guild->GuildID = guild->Name = a_name;
  guild->Description = "We attack after breakfast.";
  return guild;
}

// Each minute, while the list of a guild is open. Layout and texts come with the frame.
void Refill20Members(benchmark::State& a_state) {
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
  int32_t place = 0;
  for (auto _ : a_state) {
    for (size_t i = 0; i < rows.size(); ++i) {
      rows[i]->UpdateView(members[i], false, ++place, guild, GuildMemberRole::MEMBER);
    }
    FrameLoop::Step(0.03f);
  }
}
BENCHMARK(Refill20Members)->Unit(benchmark::kMicrosecond);

// What the search does in the frame in which guilds arrive.
void Make10GuildCards(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  SceneObject& parent = MainUICanvas::Instance()->OffsetTransform()->Owner();
  const Ref<QorvGuildInfo> guild = GuildNamed("Oaks");
  for (auto _ : a_state) {
    const Ref<SceneObject> list(SceneObject::New("List", &parent));
    for (int32_t i = 0; i < 10; ++i) {
      AssetCacher::Instance()->InstantiateComponent<GuildInfoView>(c_cardTID, list.Get())->UpdateView(guild);
    }
    FrameLoop::Step(0.03f);
    a_state.PauseTiming();
    DestroyNow(list.Get());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
}
BENCHMARK(Make10GuildCards)->Unit(benchmark::kMillisecond);

// The members of a guild are made when its list opens for the first time.
void Make30MemberRows(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  SceneObject& parent = MainUICanvas::Instance()->OffsetTransform()->Owner();
  for (auto _ : a_state) {
    const Ref<SceneObject> list(SceneObject::New("List", &parent));
    for (int32_t i = 0; i < 30; ++i) GuildMemberEntry::Make(c_rowTID, list);
    a_state.PauseTiming();
    DestroyNow(list.Get());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
}
BENCHMARK(Make30MemberRows)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
