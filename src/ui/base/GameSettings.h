// Gives screens access to the settings that QorvSimClient holds. Returns an empty record for settings that are not
// loaded, so that callers need no null checks.
#pragma once

namespace qorv {

class CrystalSettings;
class GameDataContainer;
class PVPMessageSettings;
class QorvUISettings;
class RankSettings;
class ResourceSettings;
class StatBlockData;
class TokenSettings;

struct GameSettings {
  static const CrystalSettings& Crystals();
  static const GameDataContainer& Game();
  static const PVPMessageSettings& PVPMessages();
  static const RankSettings& Ranks();
  static const ResourceSettings& Resources();
  static const QorvUISettings& Screens();
  static const StatBlockData& Stats();
  static const TokenSettings& Tokens();
};

}  // namespace qorv
