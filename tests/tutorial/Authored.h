// Steps, conditions and effects of tutorials, as content writes them:
//
//   const auto list = Authored<StatefulActionList>(R"({"m_operator": "OR", "m_actions": [{"type":
//   "StopCombatAction"}]})");
#pragma once

#include "engine/content/ContentReader.h"
#include "foundation/json/Json.h"

namespace qorv {

template <class T>
Ref<T> Authored(const std::string& a_text) {
  const Ref<T> made = New<T>();
  ContentReader reader;
  reader.ReadFields(Json::Parse(a_text), *made);
  reader.Finish();
  return made;
}

}  // namespace qorv
