// What a button says that leads to a page of the book which is still blank. Its callers are the list of all such
// places.
#pragma once

void TellNotYetWritten();
