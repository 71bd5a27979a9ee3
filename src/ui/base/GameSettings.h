// The settings that the client root holds, for screens. Where it holds none an empty record takes its place, so that
// nobody has to ask.
#pragma once

namespace qorv {

class CrystalSettings;
class GameDataContainer;
class QorvUISettings;
class RankSettings;
class ResourceSettings;
class TokenSettings;

struct GameSettings {
  static const CrystalSettings& Crystals();
  static const GameDataContainer& Game();
  static const RankSettings& Ranks();
  static const ResourceSettings& Resources();
  static const QorvUISettings& Screens();
  static const TokenSettings& Tokens();
};

}  // namespace qorv
