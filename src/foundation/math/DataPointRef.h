// A number with an optional text that tells its source. Converts to float.
#pragma once

#include <string>
#include <utility>

#include "foundation/Object.h"

namespace qorv {

class DataPointRef {
  QORV_STRUCT(DataPointRef)
  DataPointRef() = default;
  // An empty text gives 0. Throws std::invalid_argument if the text is not a number.
  explicit DataPointRef(const std::string& a_Data);
  DataPointRef(float a_Data, std::string a_sReference = "") : m_Data(a_Data), m_Reference(std::move(a_sReference)) {}

  operator float() const { return m_Data; }
  void SetData(float a_fData) { m_Data = a_fData; }
  const std::string& GetReference() const { return m_Reference; }
  void SetReference(std::string a_sReference) { m_Reference = std::move(a_sReference); }
  std::string ToString() const;

 private:
  float m_Data = 0;
  std::string m_Reference;
};

}  // namespace qorv
