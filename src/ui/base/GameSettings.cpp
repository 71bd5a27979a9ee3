/*
 * Looks up each settings record through one template, OrEmpty, which asks the QorvSimClient
 * instance and falls back to a default record. Nothing is cached, so a call made after the
 * settings have loaded returns the real ones.
 */
#include "ui/base/GameSettings.h"

#include "client/start/QorvSimClient.h"
#include "simulation/game/GameDataContainer.h"
#include "ui/army/StatBlockData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/ranks/PVPMessageSettings.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

// Takes the getter as a member pointer, so that the null checks for the client and for its record
// are written once. Before a client exists, Ranks() returns a default RankSettings.
template <class T>
static const T& OrEmpty(const Ref<T>& (QorvSimClient::*a_settings)() const) {
  const QorvSimClient* client = QorvSimClient::Instance();
  const T* found = client ? (client->*a_settings)().Get() : nullptr;
  // There is one empty record per settings type, shared by all callers. Being static, it outlives
  // the call, which a returned reference needs.
  static const Ref<T> empty = New<T>();
  return found ? *found : *empty;
}

const CrystalSettings& GameSettings::Crystals() {
  return OrEmpty(&QorvSimClient::CrystalSettings);
}
const GameDataContainer& GameSettings::Game() {
  return OrEmpty(&QorvSimClient::GameData);
}
const PVPMessageSettings& GameSettings::PVPMessages() {
  return OrEmpty(&QorvSimClient::PVPMessageSettings);
}
const RankSettings& GameSettings::Ranks() {
  return OrEmpty(&QorvSimClient::RankSettings);
}
const ResourceSettings& GameSettings::Resources() {
  return OrEmpty(&QorvSimClient::ResourceSettings);
}
const QorvUISettings& GameSettings::Screens() {
  return OrEmpty(&QorvSimClient::UISettings);
}
const StatBlockData& GameSettings::Stats() {
  return OrEmpty(&QorvSimClient::StatSettings);
}
const TokenSettings& GameSettings::Tokens() {
  return OrEmpty(&QorvSimClient::TokenSettings);
}

}  // namespace qorv
