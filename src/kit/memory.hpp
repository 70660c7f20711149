// For whoever looks into a device that runs short of memory.
#pragma once

// Writes to the log what pictures and kept nodes take: now, and every ten seconds until the session ends.
void showMemory();
