// Creates steps, requirements and results of tutorials from JSON, as in the content:
//
//   const auto list = Authored<StatefulActionList>(R"({"m_operator": "OR", "m_actions": [{"type":
//   "StopCombatAction"}]})");
#pragma once

#include "assets/AssetFactory.h"
#include "assets/AssetManifest.h"
#include "engine/content/Content.h"
#include "tests/support/Authored.h"

namespace qorv {

// Adds the asset as if the content had a file with this id.
inline void AddToContent(int32_t a_id, const Ref<EngineObject>& a_asset) {
  const std::string address = "Tutorials/" + std::to_string(a_id);
  Content::Add(address, a_id, a_asset);
  AssetFactory::Get().Assets->Add(a_id, AssetPath(address));
}

}  // namespace qorv
