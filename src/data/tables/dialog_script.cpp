#include "data/tables/dialog_script.h"

namespace {
const TableFile<DialogScript> file("stage_dec_group");
}

// Each line's id is followed by a column with notes for the authors of the table.
void DialogScript::read(Cells& row) {
  row.read(id, 0, 999);
  row.skip();
  row.read(term, 0, 99);
  row.read(rate, 0, 99);
  while (!row.atEnd()) {
    int line;
    row.read(line, 0, 9999);
    if (line == 0) return;
    dialogs.push_back(line);
    row.skip();
  }
}
