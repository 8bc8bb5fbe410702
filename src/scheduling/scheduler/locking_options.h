#pragma once
// Window: which part of the year the scheduling commands leave alone, in all buildings.

void LockingOptionsCommand();
