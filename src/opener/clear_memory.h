#pragma once

// The library that draws SVGs looks at memory that it has never written, and dashes come out differently each time.
// From now on whatever SDL gets is clear, so that a drawing always looks the same. To be called first of all.
void clearMemory();
