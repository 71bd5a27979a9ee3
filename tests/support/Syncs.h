#pragma once

namespace qorv {

// The number of files that this thread has synced. TestMain replaces fsync, so this takes no time in tests.
int SyncsOfThisThread();

}  // namespace qorv
