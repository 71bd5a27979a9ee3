// Steps, conditions and effects of tutorials, as content writes them:
//
//   const auto list = Authored<StatefulActionList>(R"({"m_operator": "OR", "m_actions": [{"type":
//   "StopCombatAction"}]})");
#pragma once

#include "assets/AssetFactory.h"
#include "assets/AssetManifest.h"
#include "engine/content/Content.h"
#include "support/Authored.h"

namespace qorv {

// Where a file of the content with that id would be.
inline void AddToContent(int32_t a_id, const Ref<EngineObject>& a_asset) {
  const std::string address = "Tutorials/" + std::to_string(a_id);
  Content::Add(address, a_id, a_asset);
  AssetFactory::Instance()->Assets->Add(a_id, AssetPath(address));
}

}  // namespace qorv
