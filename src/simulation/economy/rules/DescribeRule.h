// Short forms of QORV_DESCRIBE for the many requirements, results, rewards and effects with up to two fields.
#pragma once

#include "foundation/types/Describe.h"

#define QORV_DESCRIBE_PLAIN(Name)     \
  QORV_DESCRIBE(Name) {               \
    type.Namespace("QorvSim.Common"); \
  }
#define QORV_DESCRIBE_VALUE(Name, Field) \
  QORV_DESCRIBE(Name) {                  \
    type.Namespace("QorvSim.Common");    \
    type.Add(#Field, &Self::Field);      \
  }
#define QORV_DESCRIBE_TWO(Name, Field, Other) \
  QORV_DESCRIBE(Name) {                       \
    type.Namespace("QorvSim.Common");         \
    type.Add(#Field, &Self::Field);           \
    type.Add(#Other, &Self::Other);           \
  }
