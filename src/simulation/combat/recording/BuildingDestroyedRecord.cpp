/*
 * Converts the destruction of a building to and from a compact text and repeats it during
 * playback. WriteRecord and ReadRecord are registered as the JSON form of the type, so they must
 * agree on the order and number base of the three fields.
 */
#include "simulation/combat/recording/BuildingDestroyedRecord.h"

#include <fmt/format.h>

#include <array>
#include <charconv>
#include <string_view>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/buildings/BuildingInstanceRecordData.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

// Format: tick, building id and unit id (0: none) as hexadecimal numbers. The side of the unit is not stored.
static Json WriteRecord(const BuildingDestroyedRecord& a_record) {
  const auto id = [](const Ref<TargetableInstanceRecordData>& a_instance) {
    return static_cast<uint32_t>(a_instance ? a_instance->InstanceID() : 0);
  };
  // Tick 300, building 17 and no unit give "12c,11,0". The unsigned casts let a negative number
  // survive the round trip: -1 is written as ffffffff and read back as -1.
  return fmt::format("{:x},{:x},{:x}", static_cast<uint32_t>(a_record.m_frameNumber), id(a_record.m_building),
                     id(a_record.m_unit));
}
static Ref<BuildingDestroyedRecord> ReadRecord(const Json& a_json) {
  if (a_json.IsNull()) return nullptr;
  const std::string text = a_json.AsText().value_or("");
  std::array<int32_t, 3> numbers{};  // unreadable numbers stay 0
  std::string_view rest = text;
  for (int32_t& number : numbers) {
    const std::string_view part = rest.substr(0, rest.find(','));
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value, 16);
    // Accepts a field only if all of it is a hexadecimal number that fits 32 bits.
    if (error == std::errc() && end == part.data() + part.size()) number = static_cast<int32_t>(value);
    // Skips the field and its comma. The last field has no comma, so the length is limited to what
    // is left; missing fields are then read as empty.
    rest.remove_prefix(std::min(part.size() + 1, rest.size()));
  }
  auto record = New<BuildingDestroyedRecord>();
  record->m_frameNumber = numbers[0];
  record->m_building = New<BuildingInstanceRecordData>(numbers[1]);
  // The text does not tell the side, so the unit is read as an attacker. An absent unit comes back
  // as a record with id 0, not as null.
  record->m_unit = New<AttackerUnitInstanceRecordData>(numbers[2]);
  return record;
}

QORV_DESCRIBE(BuildingDestroyedRecord) {
  type.Namespace("QorvSim.Common");
  type.With(JsonForm<BuildingDestroyedRecord>(&WriteRecord, &ReadRecord));
}

BuildingDestroyedRecord::BuildingDestroyedRecord(GameInstance* a_game, Ref<TargetableInstanceRecordData> a_building,
                                                 Ref<TargetableInstanceRecordData> a_unit)
    : InputRecord(a_game), m_building(std::move(a_building)), m_unit(std::move(a_unit)) {}

void BuildingDestroyedRecord::Playback() {
  const Ref<TargetableInstance> building = m_building ? m_building->GetInstance(*Game) : nullptr;
  if (!building || !Game->Input->ActOnDeathNotices) return;
  // The attacker may be gone or unknown; the building is destroyed anyway, by damage equal to its
  // current HP.
  const Ref<TargetableInstance> unit = m_unit ? m_unit->GetInstance(*Game) : nullptr;
  building->ApplyDamage(unit.Get(), building->HP, nullptr, true);
}
std::string BuildingDestroyedRecord::PrintRecord() const {
  return fmt::format("BuildingDestroyedRecord : Building ID {} (FrameNumber:{})",
                     m_building ? m_building->InstanceID() : 0, m_frameNumber);
}

}  // namespace qorv
