#include "analytics/events/Event.h"

#include <fmt/format.h>

#include <cmath>
#include <vector>

#include "foundation/text/Numbers.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"

namespace qorv::Platform {

std::string Event::TimeStamp() {
  const TimeSpan since = Clock::Utc() - DateTime(DateTime::c_epochTicks);
  return qorv::ToText(static_cast<int64_t>(std::llround(since.TotalMilliseconds())));
}

std::string Event::ToString() const {
  return fmt::format("{}{};{};{};{};{}", VERSION_PREFIX, VERSION, m_timeStamp, m_formatType, m_sequenceId,
                     GetJsonDataString());
}

// Returns at most a_count parts that are not empty. The last one contains the rest of the text.
static std::vector<std::string_view> Split(std::string_view a_text, size_t a_count) {
  std::vector<std::string_view> parts;
  while (true) {
    const size_t start = a_text.find_first_not_of(Event::FIELD_SEPARATOR);
    if (start == std::string_view::npos) return parts;
    a_text.remove_prefix(start);
    const size_t end = parts.size() + 1 < a_count ? a_text.find(Event::FIELD_SEPARATOR) : std::string_view::npos;
    parts.push_back(a_text.substr(0, end));
    if (end == std::string_view::npos) return parts;
    a_text.remove_prefix(end);
  }
}

static std::optional<uint16_t> VersionOf(std::string_view a_line) {
  if (a_line.starts_with('{')) return 1;
  if (!a_line.starts_with(Event::VERSION_PREFIX)) return 2;
  uint16_t version;
  return TryParse(a_line.substr(1, a_line.find(Event::FIELD_SEPARATOR) - 1), version) ? std::optional(version)
                                                                                      : std::nullopt;
}

static std::optional<Event> ReadOldest(std::string_view a_line) {
  Event event;
  event.m_jsonData = Json::Parse(std::string(a_line));
  const std::optional<std::string> type = event.m_jsonData["event_type"].AsText();
  if (!type) return std::nullopt;
  event.m_jsonData.Remove("event_type");
  event.m_formatType = *type;
  event.m_timeStamp = Event::TimeStamp();
  return event;
}

static std::optional<Event> ReadFields(std::string_view a_line, uint16_t a_version) {
  const bool isNumbered = a_version == 4;
  const size_t first = a_version == 2 ? 0 : 1;  // index of the first part after the version
  const size_t count = first + (isNumbered ? 4 : 3);
  const std::vector<std::string_view> parts = Split(a_line, count);
  if (parts.size() != count) return std::nullopt;
  Event event;
  event.m_timeStamp = parts[first];
  event.m_formatType = parts[first + 1];
  if (isNumbered && !TryParse(parts[first + 2], event.m_sequenceId)) event.m_sequenceId = 0;
  const Json data = Json::Parse(std::string(parts.back()));
  if (!data.IsObject()) return std::nullopt;
  event.m_jsonData = a_version == 2 ? data[event.m_formatType] : data;
  if (!event.m_jsonData.IsObject()) event.m_jsonData = Json::Object();
  return event;
}

std::optional<Event> Event::FromString(std::string_view a_str, Source a_source) {
  const std::optional<uint16_t> version = a_str.empty() ? std::nullopt : VersionOf(a_str);
  if (!version || *version < 1 || *version > VERSION) return std::nullopt;
  try {
    std::optional<Event> event = *version == 1 ? ReadOldest(a_str) : ReadFields(a_str, *version);
    if (event) event->m_source = a_source;
    return event;
  } catch (const JsonError&) {
    return std::nullopt;
  }
}

}  // namespace qorv::Platform
