#include <benchmark/benchmark.h>

#include "driver/screens/ScreenGame.h"
#include "foundation/json/JsonRecords.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"

namespace qorv {
namespace {

// Reads the response that the client receives each time it refreshes the player's guild.
void ReadGuildWith20TokenRequests(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  Json requests = Json::Array();
  Json members = Json::Array();
  for (int32_t i = 0; i < 20; ++i) {
    const std::string player = "player" + std::to_string(i);
    const auto request = New<TokenRequest>();
    request->m_data = New<CitizenTokenRequestData>(*New<CitizenData>(1, 1), 10, player);
    request->m_id.GenerateID();
    for (int32_t gifts = 0; gifts < 8; ++gifts) {
      const auto gift = New<TokenDonation>();
      gift->m_playerID = player;
      gift->m_requestID = request->m_id;
      request->m_data->RecordDonation(gift);
    }
    requests.Add(SerializerBridge::ToJson(request));
    members.Add(Json::Object({{"playerId", player}, {"playerHandle", player}, {"townLevel", i}, {"role", 0}}));
  }
  const std::string guild = Json::Object({{"guildId", "1"}, {"activeTokenRequests", requests}}).ToText();
  const std::string list = members.ToText();
  for (auto _ : a_state) {
    const auto read = FromJson<Ref<QorvGuildInfo>>(guild);
    benchmark::DoNotOptimize(read->ActiveTokenRequests().size());
    benchmark::DoNotOptimize(FromJson<std::vector<Ref<QorvGuildMemberInfo>>>(list));
  }
}
BENCHMARK(ReadGuildWith20TokenRequests)->Unit(benchmark::kMicrosecond);

void UpdateIdleGuild10000Times(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  QorvGuildManager::Instance();
  for (auto _ : a_state) {
    for (int32_t i = 0; i < 10'000; ++i) Runnable::Get().PulseRunnables();
  }
}
BENCHMARK(UpdateIdleGuild10000Times)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
