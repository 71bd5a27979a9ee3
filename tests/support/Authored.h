// Reads an object from JSON, as a content file would define it: Authored<TutorialSequence>(R"({"m_id": 10})").
#pragma once

#include <string>

#include "engine/content/ContentReader.h"
#include "foundation/json/Json.h"

namespace qorv {

template <class T>
Ref<T> Authored(const std::string& a_json) {
  const Ref<T> record = New<T>();
  ContentReader reader;
  reader.ReadFields(Json::Parse(a_json), *record);
  reader.Finish();
  return record;
}

}  // namespace qorv
