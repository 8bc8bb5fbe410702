#pragma once
// Window: Iowa's electronic transcripts: one XML file with a record for each student.
//
// The namespace of the state's extensions and the address of their schema are not built in. A district supplies them as
// the two lines of TranscriptExchange.txt next to District.ini.

class TranscriptRun;

bool MayExportETranscripts();  // they show who gets free lunch
void ExportETranscripts(const TranscriptRun&);
