import '../index_v9/index.ts'
