#pragma once

// How often the program has taken memory from the heap with `new`.
long HeapCalls();
