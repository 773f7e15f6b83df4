#pragma once

// From now on this process can only work on what it has: memory up to the budget, and the two things that it was
// started with. No file, no other process and no network is within its reach.
void confine();
