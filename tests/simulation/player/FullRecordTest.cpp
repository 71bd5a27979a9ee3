// Checks that every field of the player's record survives writing and reading.
#include <gtest/gtest.h>

#include "foundation/ids/GUID.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/json/QorvTime.h"
#include "foundation/types/Scratch.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/world/SurvivalRewardManager.h"

namespace qorv {
namespace {

const TypeInfo& ClassIn(const FieldInfo& a_field, const TypeInfo& a_declared) {
  if (&a_declared == &TypeOf<StorageItem>()) return TypeOf<StorageSafe>();
  if (&a_declared == &TypeOf<ExhaustionAutoResetHandler>()) return TypeOf<ExhaustionDayAutoResetHandler>();
  return a_field.Name() == "m_crateData" ? TypeOf<SurvivalCrateData>() : a_declared;
}

// Sets each field to a value other than its default and adds one item to each list.
void FillMembers(const TypeInfo& a_type, void* a_address);

void FillValue(const FieldInfo& a_field, const TypeInfo& a_type, void* a_address) {
  if (&a_type == &TypeOf<QorvTime>()) {
    *static_cast<QorvTime*>(a_address) = QorvTime(1.5e12);
    return;
  }
  if (&a_type == &TypeOf<GUID>()) return static_cast<GUID*>(a_address)->GenerateID();
  switch (a_type.Kind()) {
    case TypeKind::Bool:
      *static_cast<bool*>(a_address) = !*static_cast<bool*>(a_address);
      return;
    case TypeKind::Text:
      *static_cast<std::string*>(a_address) = "2";
      return;
    case TypeKind::Span:
      *static_cast<TimeSpan*>(a_address) = TimeSpan::FromHours(2);
      return;
    case TypeKind::Enumeration:
      return FillValue(a_field, a_type.Underlying(), a_address);
    case TypeKind::Optional:
      return FillValue(a_field, a_type.Element(), a_type.Optional().emplace(a_address));
    case TypeKind::List:
      return FillValue(a_field, a_type.Element(), a_type.List().append(a_address));
    case TypeKind::Map: {
      Scratch key(a_type.Key());
      FillValue(a_field, a_type.Key(), key.Get());
      return FillValue(a_field, a_type.Element(), a_type.Map().at(a_address, key.Get()));
    }
    case TypeKind::Structure:
      return FillMembers(a_type, a_address);
    case TypeKind::Reference: {
      const Ref<Object> record = ClassIn(a_field, a_type.Element()).Create();
      ASSERT_TRUE(record) << a_field.Name();
      if (!record->Type().FindMark<JsonConverter>()) FillMembers(record->Type(), record.Get());
      a_type.Reference().set(a_address, record.Get());
      return;
    }
    default:
      ASSERT_TRUE(Value(2).StoreTo(a_type, a_address)) << a_field.Name();
  }
}

void FillMembers(const TypeInfo& a_type, void* a_address) {
  for (const FieldInfo* field : a_type.AllFields()) {
    if (!field->IsJsonWritten() || field->JsonIgnored() || field->FindMark<NotInRecord>()) continue;
    if (&a_type == &TypeOf<AnalyticsData>() && field->Name() != "m_tutorialTime") continue;  // not read back
    if (void* value = field->Address(a_address)) {
      FillValue(*field, field->Stored(), value);
    } else {
      Scratch filled(field->Stored());
      FillValue(*field, field->Stored(), filled.Get());
      field->Set(a_address, Value(field->Stored(), filled.Get()));
    }
  }
}

std::string Write(PlayerData& a_player) {
  Json record = ToJson(a_player, SerializerBridge::JsonSettings());
  record.Find("Info")->Remove("SavedDateTime");  // depends on the current time
  return record.ToText(JsonLayout::Indented);
}

TEST(FullRecord, SurvivesRoundTrip) {
  Battle::StartManagers("content");
  const auto player = New<PlayerData>();
  FillMembers(TypeOf<PlayerData>(), player.Get());
  const std::string written = Write(*player);
  QSJsonReader reader(written);
  const auto read = New<PlayerData>(reader);
  EXPECT_EQ(Write(*read), written);
}

}  // namespace
}  // namespace qorv
