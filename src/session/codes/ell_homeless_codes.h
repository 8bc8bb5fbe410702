#pragma once
// Codes of English learners, homeless students and the state of birth.
#include "session/codes/code_table.h"

extern const CodeTable ELLStatus, ELLPlacementInstrument, ELLInstructionalProgram, ELLPlacementProficiency,
    ELLServed_WI, LEPDuration, RedesignatedEnglishFluent, HomelessStatus, UnaccompaniedYouth, HomelessServedMV,
    BirthState_WI;

// ELLStatus: its combo boxes store the position minus 1. So Wisconsin's first row is stored as 0, although its code is
// 7, and no text belongs to 0.
bool IsEnglishLearner_ELLStatus(int code);  // false outside Iowa

// What combo boxes offer for a student with this code: in Iowa a short list, unless that lacks the code.
const CodeList& ELLPlacementInstrumentFor(int code);
const CodeList& ELLInstructionalProgramFor(int code);
