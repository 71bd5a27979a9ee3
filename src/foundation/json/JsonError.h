// Thrown for invalid JSON, and for a value of another kind than the reader expected. Holds the line and column, both
// from 1, which are also part of the message. They are 0 if the position is unknown, as in errors of JsonRecords.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace qorv {

class JsonError : public std::runtime_error {
 public:
  explicit JsonError(const std::string& a_message);
  JsonError(const std::string& a_message, std::string_view a_text, size_t a_offset);

  int Line() const { return m_line; }
  int Column() const { return m_column; }

 private:
  struct Place {
    int line = 0, column = 0;
  };
  static Place Find(std::string_view a_text, size_t a_offset);
  JsonError(const std::string& a_message, Place a_place);

  int m_line = 0;
  int m_column = 0;
};

}  // namespace qorv
