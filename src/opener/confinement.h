#pragma once

// From now on this process can only work on what it has: memory up to the budget, and the three things that it was
// started with. No file, no other process and no network is within its reach, and it ends with the client. Where the
// system can't see to that, it ends at once.
void confine();
